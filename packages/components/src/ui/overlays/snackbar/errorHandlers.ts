import type {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {FirebaseUpdateFunctionsDependencies} from '@/model/data/calls/functionsDependencies'

type ErrorHandler = {
  /** Returns true if the error has been shown to the user. */
  handleError: (failure: {error: FirebaseFunctionsError}) => boolean
}

const handlers: ErrorHandler[] = []

const applyLatestHandler = () =>
  FirebaseUpdateFunctionsDependencies({globalErrorHandler: handlers.at(-1) ?? null})

/** Makes this the handler for failed requests until the returned function is called. */
export const addErrorHandler = (handler: ErrorHandler) => {
  handlers.push(handler)
  applyLatestHandler()
  return () => {
    handlers.splice(handlers.indexOf(handler), 1)
    applyLatestHandler()
  }
}
