/*
 * Passes each call on to a list of loggers, one after another, so that callers depend on a single
 * object and not on the services behind it. Errors and fatal errors go to the error reporter
 * first.
 */
import type {AnalyticsEventName} from './AnalyticsEvent'
import type {EventProperties} from './eventProperties'

/**
 * These methods shouldn't throw: the service calls the loggers in plain loops, so an exception
 * would keep the call from the loggers that follow.
 */
export type AnalyticsLogger = {
  flush(): void
  logError(error: unknown, message: string, properties?: EventProperties): void
  logEvent(event: AnalyticsEventName, properties?: EventProperties): void
  logFatal(error: unknown, properties?: EventProperties): void
  logWarning(error: unknown, message: string, properties?: EventProperties): void
  setCurrentScreen(screenName: string): void
}

type ErrorReporter = {
  logError(error: unknown, properties?: EventProperties): void
  logFatal(error: unknown, properties?: EventProperties): void
}

/** Sends events to all analytics loggers, and errors also to the error reporter. */
export class LoggingService {
  private readonly errorLogger: ErrorReporter | undefined
  private readonly loggers: AnalyticsLogger[]

  /**
   * Only the loggers themselves are kept, not their keys. Without arguments the service accepts
   * every call and does nothing.
   */
  constructor(loggers: Record<string, AnalyticsLogger> = {}, errorLogger?: ErrorReporter) {
    this.errorLogger = errorLogger
    this.loggers = Object.values(loggers)
  }

  flush() {
    for (const logger of this.loggers) logger.flush()
  }

  logError(error: unknown, message: string, properties?: EventProperties) {
    // The reporter has no parameter for the message, so it travels in the properties. It comes
    // last and therefore replaces a message that the caller put there. The loggers below get the
    // properties unchanged.
    this.errorLogger?.logError(error, {...properties, message})
    for (const logger of this.loggers) logger.logError(error, message, properties)
  }

  logEvent(event: AnalyticsEventName, properties?: EventProperties) {
    for (const logger of this.loggers) logger.logEvent(event, properties)
  }

  logFatal(error: unknown, properties?: EventProperties) {
    this.errorLogger?.logFatal(error, properties)
    for (const logger of this.loggers) logger.logFatal(error, properties)
  }

  /** Warnings go to analytics only, not to the error reporter. */
  logWarning(error: unknown, message: string, properties?: EventProperties) {
    for (const logger of this.loggers) logger.logWarning(error, message, properties)
  }

  setCurrentScreen(screenName: string) {
    for (const logger of this.loggers) logger.setCurrentScreen(screenName)
  }
}
