import type {LoggingService} from '@/model/analytics/LoggingService'
import type {FirebaseFunctionsError} from './FirebaseFunctionsError'

/** Sent to the back end with every call. */
export type FunctionsContext = {
  appVersion: string
  buildVariant: string
  codeVersion: number
  formFactor: string
  locale: string
  os: string
  platform: string
  timezone: string
}

type GlobalErrorHandler = {
  /** Returns whether the user has seen the error. */
  handleError: (failure: {error: FirebaseFunctionsError}) => boolean
}

type FunctionsDependencies = {
  globalErrorHandler?: GlobalErrorHandler | null
  logger?: Pick<LoggingService, 'logWarning'> | null
}

let context: FunctionsContext | undefined
let dependencies: FunctionsDependencies = {}

export const FirebaseSetFunctionsContext = (next: FunctionsContext) => {
  context = next
}

/** Updates only the given fields; null removes a dependency. */
export const FirebaseUpdateFunctionsDependencies = (changes: FunctionsDependencies) => {
  dependencies = {...dependencies, ...changes}
}

export const functionsContext = () => context
export const functionsDependencies = () => dependencies
