import type {EventProperties} from '../eventProperties'
import type {OpenAmplitude, Sender} from './serviceClients'
import {openAmplitudeSink} from './sinks'

const optionsFor = ({loggedAt, userId}: Sender) => ({time: loggedAt, user_id: userId ?? undefined})

/** Amplitude accepts neither empty nor nested values as user properties, so they are left out. */
const valuesOf = (properties: EventProperties) =>
  Object.entries(properties).flatMap(([name, value]) => {
    if (value === null || value === undefined) return []
    if (typeof value === 'object' && !(value instanceof Array)) return []
    return [[name, typeof value === 'object' ? [...value] : value] as const]
  })

export const openAmplitude: OpenAmplitude = async (instanceName, apiKey) => {
  if (!apiKey) return openAmplitudeSink(instanceName)
  const {createInstance, Identify} = await import('@amplitude/analytics-react-native')
  const client = createInstance()
  await client.init(apiKey, undefined, {instanceName}).promise
  return {
    identify: ({set, setOnce}, sender) => {
      const request = new Identify()
      for (const [name, value] of valuesOf(set)) request.set(name, value)
      for (const [name, value] of valuesOf(setOnce)) request.setOnce(name, value)
      client.identify(request, optionsFor(sender))
    },
    logEvent: (event, properties, sender) => {
      client.logEvent(event, properties, optionsFor(sender))
    },
    setUserId: userId => client.setUserId(userId ?? undefined),
  }
}
