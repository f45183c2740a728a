import type {LoggingService} from '@/model/analytics/LoggingService'
import type {CallableName} from './callableNames'
import {FirebaseFunctionsCallable} from './FirebaseFunctionsCallable'
import {FirebaseFunctionsError} from './FirebaseFunctionsError'

/** Starts a function that the user is about to need, to avoid a cold start. Never rejects. */
export const WarmUpFunction = async (
  name: CallableName,
  logger: Pick<LoggingService, 'logWarning'>,
) => {
  try {
    await FirebaseFunctionsCallable({logger, name, payload: {warmUp: true}})
  } catch (error) {
    const code = error instanceof FirebaseFunctionsError ? error.code : 'unknown'
    logger.logWarning(error, 'error warming up function', {code, functionName: name})
  }
}
