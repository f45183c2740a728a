import {isAction, type Middleware} from '@reduxjs/toolkit'
import {StoreErrorOccurred} from './uiActions'

const payloadText = (payload: unknown) => {
  try {
    return JSON.stringify(payload || '') ?? '""'
  } catch {
    return '""'
  }
}

/** The record of an error leaves the device; these actions carry what signs a person in. */
const carriesSecrets = (type: string) => type.startsWith('emailVerification/')

/** A reducer that throws changes nothing, and its error becomes the answer of dispatch. */
export const catchReducerErrors: Middleware = api => next => action => {
  try {
    return next(action)
  } catch (error) {
    const type = isAction(action) ? action.type : ''
    const payload = isAction(action) && 'payload' in action ? action.payload : undefined
    api.dispatch(
      StoreErrorOccurred({
        action: type,
        error: String(error),
        payload: payloadText(carriesSecrets(type) ? '' : payload),
      }),
    )
    return error
  }
}
