import type {OpenMixpanel} from './serviceClients'
import {openMixpanelSink} from './sinks'

export const openMixpanel: OpenMixpanel = async token => {
  if (!token) return openMixpanelSink()
  const {Mixpanel} = await import('mixpanel-react-native')
  const client = new Mixpanel(token, true)
  await client.init()
  return {
    flush: () => client.flush(),
    identify: distinctId => {
      client.identify(distinctId).catch(() => undefined)
    },
    register: properties => client.registerSuperProperties(properties),
    registerOnce: properties => client.registerSuperPropertiesOnce(properties),
    track: (event, properties, loggedAt) => client.track(event, {...properties, time: loggedAt}),
  }
}
