import {isAction, type Middleware} from '@reduxjs/toolkit'
import {StoreErrorOccurred} from './uiActions'

const payloadOf = (action: unknown) => {
  try {
    return JSON.stringify((isAction(action) && 'payload' in action && action.payload) || '')
  } catch {
    return '""'
  }
}

/** A reducer that throws changes nothing, and its error becomes the answer of dispatch. */
export const catchReducerErrors: Middleware = api => next => action => {
  try {
    return next(action)
  } catch (error) {
    // Where not even the record can be kept, another try would end the same way.
    if (StoreErrorOccurred.match(action)) return error
    api.dispatch(
      StoreErrorOccurred({
        action: isAction(action) ? action.type : '',
        error: String(error),
        payload: payloadOf(action),
      }),
    )
    return error
  }
}
