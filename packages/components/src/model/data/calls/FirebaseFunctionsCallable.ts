import type {LoggingService} from '@/model/analytics/LoggingService'
import type {CallableName, NamedCallable, RecordRequest} from './callableNames'
import {
  CallableError,
  type CallableOptions,
  type CallablePayload,
  FirebaseFunctions,
} from './FirebaseFunctions'
import {FirebaseFunctionsError} from './FirebaseFunctionsError'
import {functionsDependencies} from './functionsDependencies'

type CallableTarget =
  | {name: CallableName; payload: {warmUp: true}}
  | {name: NamedCallable; payload: CallablePayload}
  | RecordRequest

type CallableRequest = CallableTarget & {
  /** The app's global error handler shows the error before the call rejects. */
  enableGlobalErrorHandling?: boolean
  logger?: Pick<LoggingService, 'logWarning'>
  options?: CallableOptions
}

/** Calls a back-end function. Errors always reach the caller; `handled` is true if the user has seen them. */
export const FirebaseFunctionsCallable = async <Result = unknown>(
  request: CallableRequest,
): Promise<{data: Result}> => {
  const options = {...request.options, reportsOutdated: request.enableGlobalErrorHandling}
  try {
    const call = FirebaseFunctions().httpsCallable<Result>(request.name, options)
    return await call(request.payload)
  } catch (failure) {
    const error = new FirebaseFunctionsError(
      failure instanceof CallableError ? failure : new CallableError(failure),
    )
    if (request.enableGlobalErrorHandling) error.handled = notifyUser(error, request)
    throw error
  }
}

const notifyUser = (error: FirebaseFunctionsError, {logger, name}: CallableRequest) => {
  const {globalErrorHandler, logger: defaultLogger} = functionsDependencies()
  try {
    return globalErrorHandler?.handleError({error}) ?? false
  } catch (handlerError) {
    const log = logger ?? defaultLogger
    log?.logWarning(handlerError, 'showing the error of a failed call failed', {functionName: name})
    return false
  }
}
