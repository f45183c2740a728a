/*
 * Holds the app's one Statsig client and tells it which user is signed in. The settings are
 * derived from the build when the singleton is created, `connect` opens the client with them, and
 * user changes go through the deferred client.
 */
import {BuildVariant} from '@/config/buildVariants'
import {StatsigClientKey} from '@/config/settings'
import type {ZorviConfig} from '@/config/ZorviConfig'
import {DeferredClient} from '../services/DeferredClient'
import type {StatsigClient, StatsigSettings} from '../services/serviceClients'
import {openStatsig} from './statsigClient'

const tierOf = (variant: BuildVariant) => {
  if (variant === BuildVariant.PRODUCTION) return 'production'
  // Variants other than production and beta, such as alpha and demo, count as development.
  return variant === BuildVariant.BETA ? 'staging' : 'development'
}

export const statsigSettings = (
  useKey: boolean,
  {BUILD_VARIANT}: Pick<ZorviConfig, 'BUILD_VARIANT'>,
  key = StatsigClientKey,
): StatsigSettings => ({
  environmentTier: tierOf(BUILD_VARIANT),
  loggingIntervalMs: 10_000,
  sdkKey: useKey ? key : '',
})

/** Keeps the Statsig client's user in sync with the signed-in user. */
class AppStatsigClient {
  private readonly client = new DeferredClient<StatsigClient>()
  private readonly settings: StatsigSettings
  private userId = ''

  constructor(settings: StatsigSettings) {
    this.settings = settings
  }

  connect() {
    return this.client.connect(() => openStatsig(this.settings))
  }

  setUserId(userId: string) {
    // Repeating the current id doesn't switch the user again.
    if (userId === this.userId) return
    this.userId = userId
    // The call goes through `DeferredClient` because the client is opened asynchronously and the
    // user may change before it is ready.
    this.client.call(client => client.switchUser(userId))
  }
}

let singleton: AppStatsigClient | undefined

/** The first call creates the client; later calls return it and ignore their arguments. */
export const StatsigClientSingleton = (
  useKey: boolean,
  config: Pick<ZorviConfig, 'BUILD_VARIANT'>,
) => (singleton ??= new AppStatsigClient(statsigSettings(useKey, config)))
