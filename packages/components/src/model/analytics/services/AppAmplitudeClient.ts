import type {EventProperties} from '../eventProperties'
import {openAmplitude} from './amplitudeClient'
import {DeferredClient} from './DeferredClient'
import type {AmplitudeClient} from './serviceClients'

/** A named instance of the Amplitude client, with its own API key and user. */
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

  /** Nothing to do: the Amplitude client flushes by itself. */
  flush() {}

  identify({set = {}, setOnce = {}}: {set?: EventProperties; setOnce?: EventProperties}) {
    const sender = {loggedAt: Date.now(), userId: this.userId}
    this.client.call(client => client.identify({set, setOnce}, sender))
  }

  // The Amplitude client processes events later, so each event carries the user of its time.
  logEvent(event: string, properties: EventProperties, loggedAt = Date.now()) {
    const sender = {loggedAt, userId: this.userId}
    this.client.call(client => client.logEvent(event, properties, sender))
  }

  setUserId(userId: string | null) {
    this.userId = userId
    this.client.call(client => client.setUserId(userId))
  }
}
