import type {EventProperties} from '../eventProperties'

/** Who did it, and when. */
export type Sender = {loggedAt: number; userId: string | null}

export type AmplitudeClient = {
  identify(properties: {set: EventProperties; setOnce: EventProperties}, sender: Sender): void
  logEvent(event: string, properties: EventProperties, sender: Sender): void
  setUserId(userId: string | null): void
}

export type MixpanelClient = {
  flush(): void
  identify(distinctId: string): void
  /** Properties that travel with every later event. */
  register(properties: EventProperties): void
  /** The same, but what the client already holds stays. */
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

/** `anon` is true while nobody is signed in; the id is then the installation's. */
export type ErrorUser = {anon: boolean; id: string}

export type ErrorClient = {
  reportError(error: unknown, level: ErrorLevel, tags: EventProperties): void
  setUser(user: ErrorUser): void
}

/** The navigation container's reference, as React hands it out. */
export type NavigationContainerReference = {current: unknown}
