import {AnalyticsEvent, type AnalyticsEventName} from '../AnalyticsEvent'
import type {EventProperties} from '../eventProperties'
import type {AnalyticsLogger} from '../LoggingService'
import {withoutSecrets} from '../withoutSecrets'

type LoggedEvent = {event: AnalyticsEventName; loggedAt: number; properties?: EventProperties}

/**
 * Queues events until the logging key (the id of the user, installation or group) is first set.
 * With a key the queued events are sent. With an empty key they are dropped, and so are later
 * events until there is a key.
 */
export abstract class QueueingLogger implements AnalyticsLogger {
  readonly name: string
  protected loggingKey: string | null = null
  private backlog: LoggedEvent[] = []
  private initialized = false
  private superProperties: EventProperties
  private whitelist: ReadonlySet<string> | null = null

  constructor(name: string, buildVariant: string) {
    this.name = name
    this.superProperties = {buildVariant}
  }

  /** Sets the user of the service's client for later events. */
  protected abstract identify(key: string | null): void
  protected abstract send(event: string, properties: EventProperties, loggedAt: number): void
  abstract flush(): void
  abstract setOneTimeUserProperties(properties: EventProperties): void
  abstract setUserProperties(properties: EventProperties): void

  canLogEvent(event: string) {
    return this.whitelist === null || this.whitelist.has(event)
  }

  clearBacklog() {
    this.backlog = []
  }

  logError(error: unknown, message: string, properties?: EventProperties) {
    this.logEvent(AnalyticsEvent.APP_ERROR, {...properties, error: String(error), message})
  }

  /** `loggedAt` is earlier than now for queued events. */
  logEvent(event: AnalyticsEventName, properties?: EventProperties, loggedAt = Date.now()) {
    if (!this.canLogEvent(event)) return
    if (!this.initialized) {
      this.backlog.push({event, loggedAt, properties})
    } else if (this.loggingKey) {
      const all = {...this.superProperties, ...properties}
      this.send(event, withoutSecrets(all), loggedAt)
    }
  }

  logFatal(error: unknown, properties?: EventProperties) {
    this.logEvent(AnalyticsEvent.App_Fatal, {...properties, error: String(error)})
  }

  logWarning(error: unknown, message: string, properties?: EventProperties) {
    this.logEvent(AnalyticsEvent.APP_WARNING, {...properties, error: String(error), message})
  }

  sendBacklog() {
    for (const {event, loggedAt, properties} of this.backlog) {
      this.logEvent(event, properties, loggedAt)
    }
    this.clearBacklog()
  }

  setCurrentScreen(screenName: string) {
    if (screenName) this.logEvent(AnalyticsEvent.SCREEN_VIEW, {screenName})
  }

  setLoggingKey(key: string | null) {
    const isFirst = !this.initialized
    this.initialized = true
    this.loggingKey = key
    this.identify(key || null)
    if (!key) this.clearBacklog()
    else if (isFirst) this.sendBacklog()
  }

  /** Adds properties to every later event. */
  setSuperProperties(properties: EventProperties) {
    this.superProperties = {...this.superProperties, ...properties}
  }

  setWhitelist(events: ReadonlySet<string> | null) {
    this.whitelist = events && new Set(events)
  }
}
