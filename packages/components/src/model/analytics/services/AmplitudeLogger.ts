import {WhitelistedCommunityEvents} from '../AnalyticsEvent'
import type {EventProperties} from '../eventProperties'
import {withoutSecrets} from '../withoutSecrets'
import type {AppAmplitudeClient} from './AppAmplitudeClient'
import {QueueingLogger} from './QueueingLogger'

export class AmplitudeLogger extends QueueingLogger {
  private readonly client: AppAmplitudeClient

  constructor(client: AppAmplitudeClient, name: string, buildVariant: string) {
    super(name, buildVariant)
    this.client = client
  }

  protected identify(key: string | null) {
    this.client.setUserId(key)
  }

  protected send(event: string, properties: EventProperties, loggedAt: number) {
    this.client.logEvent(event, properties, loggedAt)
  }

  flush() {
    this.client.flush()
  }

  setOneTimeUserProperties(properties: EventProperties) {
    if (this.loggingKey) this.client.identify({setOnce: withoutSecrets(properties)})
  }

  setUserProperties(properties: EventProperties) {
    if (this.loggingKey) this.client.identify({set: withoutSecrets(properties)})
  }
}

/** Logs events of the signed-in user. */
export class AuthenticatedAmplitudeLogger extends AmplitudeLogger {
  constructor(client: AppAmplitudeClient, buildVariant: string) {
    super(client, 'authenticated', buildVariant)
  }
}

/**
 * Logs events for a group's own analytics. Its leaders read them, so only listed events are sent.
 */
export class CommunityAmplitudeLogger extends AmplitudeLogger {
  constructor(client: AppAmplitudeClient, buildVariant: string) {
    super(client, 'community', buildVariant)
  }

  override canLogEvent(event: string) {
    return WhitelistedCommunityEvents.has(event) && super.canLogEvent(event)
  }
}
