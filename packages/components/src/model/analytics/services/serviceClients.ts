import type {EventProperties} from '../eventProperties'

/** The user and time of an event. */
export type Sender = {loggedAt: number; userId: string | null}

export type AmplitudeClient = {
  identify(properties: {set: EventProperties; setOnce: EventProperties}, sender: Sender): void
  logEvent(event: string, properties: EventProperties, sender: Sender): void
  setUserId(userId: string | null): void
}

export type MixpanelClient = {
  flush(): void
  identify(distinctId: string): void
  /** Adds properties to every later event. */
  register(properties: EventProperties): void
  /** Like `register`, but doesn't replace existing values. */
  registerOnce(properties: EventProperties): void
  track(event: string, properties: EventProperties, loggedAt: number): void
}

export type StatsigSettings = {
  environmentTier: 'development' | 'production' | 'staging'
  loggingIntervalMs: number
  sdkKey: string
}

export type StatsigClient = {switchUser(userId: string): void}

export type OpenAmplitude = (
  instanceName: string,
  apiKey: string,
) => Promise<AmplitudeClient | null>
export type OpenMixpanel = (token: string) => Promise<MixpanelClient | null>
export type OpenStatsig = (settings: StatsigSettings) => Promise<StatsigClient | null>

export type ErrorLevel = 'error' | 'fatal'

/** When signed out, `anon` is true and `id` is the installation id. */
export type ErrorUser = {anon: boolean; id: string}

export type ErrorClient = {
  reportError(error: unknown, level: ErrorLevel, tags: EventProperties): void
  setUser(user: ErrorUser): void
}

/** The React ref of the navigation container. */
export type NavigationContainerReference = {current: unknown}
