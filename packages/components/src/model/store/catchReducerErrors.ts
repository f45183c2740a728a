import {isAction, type Middleware} from '@reduxjs/toolkit'
import {StoreErrorOccurred} from './uiActions'

/** The record leaves the device, and what the fields hold is the person's own. */
const fieldNames = (payload: unknown) =>
  JSON.stringify(typeof payload === 'object' && payload ? Object.keys(payload) : '')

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
        payload: fieldNames(isAction(action) && 'payload' in action && action.payload),
      }),
    )
    return error
  }
}
