import type {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {FirebaseUpdateFunctionsDependencies} from '@/model/data/calls/functionsDependencies'

type ErrorHandler = {
  /** True when the user has been told. */
  handleError: (failure: {error: FirebaseFunctionsError}) => boolean
}

const handlers: ErrorHandler[] = []

const putNewestInForce = () =>
  FirebaseUpdateFunctionsDependencies({globalErrorHandler: handlers.at(-1) ?? null})

/** The newest handler answers the failures of all requests, until it is withdrawn. */
export const addErrorHandler = (handler: ErrorHandler) => {
  handlers.push(handler)
  putNewestInForce()
  return () => {
    handlers.splice(handlers.indexOf(handler), 1)
    putNewestInForce()
  }
}
