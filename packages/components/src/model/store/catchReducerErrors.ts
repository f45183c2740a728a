import {isAction, type Middleware} from '@reduxjs/toolkit'
import {StoreErrorOccurred} from './uiActions'

const payloadOf = (action: unknown) => {
  try {
    return JSON.stringify((isAction(action) && 'payload' in action && action.payload) || '')
  } catch {
    return '""'
  }
}

/** If a reducer throws, the state stays as it was, and dispatch returns the error. */
export const catchReducerErrors: Middleware = api => next => action => {
  try {
    return next(action)
  } catch (error) {
    // If storing the error itself fails, retrying would fail the same way.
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
