import type {EventProperties} from '../eventProperties'
import {withoutSecrets} from '../withoutSecrets'
import {reportError, setErrorUser} from './errorReporting'
import type {ErrorLevel} from './serviceClients'

export class SentryLogger {
  logError(error: unknown, properties?: EventProperties) {
    this.report(error, 'error', properties)
  }

  logFatal(error: unknown, properties?: EventProperties) {
    this.report(error, 'fatal', properties)
  }

  setUser(id = '', anon = false) {
    setErrorUser({anon, id})
  }

  cleanTags(properties: EventProperties = {}): EventProperties {
    return Object.fromEntries(
      Object.entries(properties).filter(([, value]) => value !== null && value !== undefined),
    )
  }

  private report(error: unknown, level: ErrorLevel, properties?: EventProperties) {
    reportError(error, level, withoutSecrets(this.cleanTags(properties)))
  }
}
