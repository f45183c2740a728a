import {BuildVariant, ResolveBuildVariant} from '@/config/buildVariants'
import {BuildSettings} from '@/config/settings'
import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import type {EventProperties} from '../eventProperties'
import {waitForRender} from '../waitForRender'
import {withoutSecrets} from '../withoutSecrets'
import type {
  AmplitudeClient,
  ErrorClient,
  ErrorUser,
  MixpanelClient,
  StatsigClient,
  StatsigSettings,
} from './serviceClients'

const RETRY_PAUSE = 30_000

const localVariants: number[] = [BuildVariant.ALPHA, BuildVariant.E2E]

/**
 * In development and tests, sends the traffic of an outside service to the local back end, which
 * stores it in a readable list. Returns null in all other builds.
 */
const openSink = (service: 'amplitude' | 'mixpanel' | 'sentry' | 'statsig') => {
  if (!localVariants.includes(ResolveBuildVariant(BuildSettings.BUILD_VARIANT))) return null
  let last = Promise.resolve()
  let pausedUntil = 0

  const post = async (body: string) => {
    const address = emulatedServicesAddress()
    if (!address || Date.now() < pausedUntil) return
    try {
      await fetch(`${address}/sinks/${service}`, {
        body,
        headers: {'Content-Type': 'application/json'},
        method: 'POST',
      })
    } catch {
      // The back end isn't running. Retrying only after a pause keeps the console readable.
      pausedUntil = Date.now() + RETRY_PAUSE
    }
  }

  // Records are sent one at a time to keep their order.
  return (record: Record<string, unknown>) => {
    const body = JSON.stringify(record)
    last = Promise.all([last, waitForRender()]).then(() => post(body))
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
