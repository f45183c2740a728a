import type {EventProperties} from '../eventProperties'
import type {DeferredClient} from './DeferredClient'

import {QueueingLogger} from './QueueingLogger'
import type {MixpanelClient} from './serviceClients'
import {withoutSecrets} from '../withoutSecrets'

export class MixpanelLogger extends QueueingLogger {
  private readonly client: DeferredClient<MixpanelClient>
  private userProperties: EventProperties = {}

  constructor(client: DeferredClient<MixpanelClient>, name: string, buildVariant: string) {
    super(name, buildVariant)
    this.client = client
  }

  protected identify(key: string | null) {
    if (key) this.client.call(client => client.identify(key))
  }

  protected send(event: string, properties: EventProperties, loggedAt: number) {
    this.client.call(client => client.track(event, properties, loggedAt))
  }

  flush() {
    if (this.loggingKey) this.client.call(client => client.flush())
  }

  setOneTimeUserProperties(properties: EventProperties) {
    if (!this.loggingKey) return
    const safe = withoutSecrets(properties)
    this.client.call(client => client.registerOnce(safe))
  }

  setUserProperties(properties: EventProperties) {
    if (!this.loggingKey) return
    this.userProperties = {...this.userProperties, ...withoutSecrets(properties)}
    const all = this.userProperties
    this.client.call(client => client.register(all))
  }
}

/** Logs events of signed-out visitors, identified by the installation id. */
export class AnonymousMixpanelLogger extends MixpanelLogger {
  constructor(client: DeferredClient<MixpanelClient>, buildVariant: string) {
    super(client, 'mixpanel', buildVariant)
  }
}
