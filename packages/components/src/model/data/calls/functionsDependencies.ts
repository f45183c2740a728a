import type {LoggingService} from '@/model/analytics/LoggingService'
import type {FirebaseFunctionsError} from './FirebaseFunctionsError'

/** What the back end learns about the app with every call. */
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
  /** Answers whether the user has been told. */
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

/** Changes the named fields only; null removes one. */
export const FirebaseUpdateFunctionsDependencies = (changes: FunctionsDependencies) => {
  dependencies = {...dependencies, ...changes}
}

export const functionsContext = () => context
export const functionsDependencies = () => dependencies
