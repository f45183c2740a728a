import type {EventProperties} from '../eventProperties'
import {openAmplitude} from './amplitudeClient'
import {DeferredClient} from './LateClient'
import type {AmplitudeClient} from './serviceClients'

/** One named instance of the service's client, with its own key and its own user. */
export class AppAmplitudeClient {
  private readonly apiKey: string
  private readonly client = new DeferredClient<AmplitudeClient>()
  private readonly instanceName: string
  private userId: string | null = null

  constructor(instanceName: string, apiKey: string) {
    this.apiKey = apiKey
    this.instanceName = instanceName
  }

  connect() {
    return this.client.connect(() => openAmplitude(this.instanceName, this.apiKey))
  }

  /** The service's client sends by itself. */
  flush() {}

  identify({set = {}, setOnce = {}}: {set?: EventProperties; setOnce?: EventProperties}) {
    const sender = {loggedAt: Date.now(), userId: this.userId}
    this.client.call(client => client.identify({set, setOnce}, sender))
  }

  // The service's client works through its events later, so each one keeps the user it began with.
  logEvent(event: string, properties: EventProperties, loggedAt = Date.now()) {
    const sender = {loggedAt, userId: this.userId}
    this.client.call(client => client.logEvent(event, properties, sender))
  }

  setUserId(userId: string | null) {
    this.userId = userId
    this.client.call(client => client.setUserId(userId))
  }
}
