import {BuildVariant, ResolveBuildVariant} from '@/config/buildVariants'
import {BuildSettings} from '@/config/settings'
import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import type {EventProperties} from '../eventProperties'
import {untilAnswered} from '../untilAnswered'
import {withoutSecrets} from '../withoutSecrets'
import type {
  AmplitudeClient,
  ErrorClient,
  ErrorUser,
  MixpanelClient,
  StatsigClient,
  StatsigSettings,
} from './serviceClients'

const REST = 30_000

const localVariants: number[] = [BuildVariant.ALPHA, BuildVariant.E2E]

/**
 * Where the traffic of an outside service ends in development and in tests: in a list of the local
 * back end that can be read. Every other build has none.
 */
const openSink = (service: 'amplitude' | 'mixpanel' | 'sentry' | 'statsig') => {
  if (!localVariants.includes(ResolveBuildVariant(BuildSettings.BUILD_VARIANT))) return null
  let last = Promise.resolve()
  let restsUntil = 0

  const post = async (body: string) => {
    const address = emulatedServicesAddress()
    if (!address || Date.now() < restsUntil) return
    try {
      await fetch(`${address}/sinks/${service}`, {
        body,
        headers: {'Content-Type': 'application/json'},
        method: 'POST',
      })
    } catch {
      // The back end isn't running. A try each half minute keeps the console readable.
      restsUntil = Date.now() + REST
    }
  }

  // One after another, so that the list has the order in which things happened.
  return (record: Record<string, unknown>) => {
    const body = JSON.stringify(record)
    last = Promise.all([last, untilAnswered()]).then(() => post(body))
  }
}

export const openAmplitudeSink = (instanceName: string): AmplitudeClient | null => {
  const sink = openSink('amplitude')
  return (
    sink && {
      identify: (properties, sender) => sink({instanceName, ...sender, ...properties}),
      logEvent: (event, properties, sender) => sink({event, instanceName, ...sender, properties}),
      setUserId: () => undefined,
    }
  )
}

export const openMixpanelSink = (): MixpanelClient | null => {
  const sink = openSink('mixpanel')
  if (!sink) return null
  let distinctId = ''
  let once: EventProperties = {}
  let registered: EventProperties = {}
  return {
    flush: () => undefined,
    identify: id => {
      distinctId = id
    },
    register: properties => {
      registered = {...registered, ...properties}
    },
    registerOnce: properties => {
      once = {...properties, ...once}
    },
    track: (event, properties, loggedAt) =>
      sink({distinctId, event, loggedAt, properties: {...once, ...registered, ...properties}}),
  }
}

export const openStatsigSink = ({environmentTier}: StatsigSettings): StatsigClient | null => {
  const sink = openSink('statsig')
  return sink && {switchUser: userId => sink({environmentTier, userId})}
}

export const openErrorSink = (): ErrorClient | null => {
  const sink = openSink('sentry')
  if (!sink) return null
  let user: ErrorUser | undefined
  return {
    reportError: (error, level, tags) =>
      sink({error: withoutSecrets(String(error)), level, tags, user}),
    setUser: newUser => {
      user = newUser
    },
  }
}
