/*
 * Creates the analytics clients and loggers once, when the module loads, and connects the clients
 * only when connectAnalytics is called. The exported loggers are the same objects that
 * AppLoggingService sends to, so whatever is set on one of them directly also holds for events
 * that go through the service.
 */
import {BuildSettings} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {StatsigClientSingleton} from './experiments/StatsigClientSingleton'
import {LoggingService} from './LoggingService'
import {AuthenticatedAmplitudeLogger, CommunityAmplitudeLogger} from './services/AmplitudeLogger'
import {AppAmplitudeClient} from './services/AppAmplitudeClient'
import {DeferredClient} from './services/DeferredClient'
import {openMixpanel} from './services/mixpanelClient'
import {AnonymousMixpanelLogger} from './services/MixpanelLogger'
import {SentryLogger} from './services/SentryLogger'
import type {MixpanelClient} from './services/serviceClients'

const {BUILD_VARIANT} = BuildSettings
const config = GetZorviConfig(BUILD_VARIANT)

const authClient = new AppAmplitudeClient('authenticated', config.AMPLITUDE_API_KEY_AUTHENTICATED)
const communityClient = new AppAmplitudeClient('community', config.AMPLITUDE_API_KEY_COMMUNITIES)
/**
 * Has no client of its own yet: connectAnalytics passes it the function that opens one.
 */
const mixpanelClient = new DeferredClient<MixpanelClient>()

export const ErrorLogger = new SentryLogger()
export const AuthLogger = new AuthenticatedAmplitudeLogger(authClient, BUILD_VARIANT)
export const CommunityLogger = new CommunityAmplitudeLogger(communityClient, BUILD_VARIANT)
export const MixpanelLogger = new AnonymousMixpanelLogger(mixpanelClient, BUILD_VARIANT)

/** For code outside React components; components call `useLoggingService`. */
export const AppLoggingService = new LoggingService(
  {authenticated: AuthLogger, community: CommunityLogger, mixpanel: MixpanelLogger},
  ErrorLogger,
)

export const AppStatsigClient = StatsigClientSingleton(!config.E2E_TEST_MODE, config)

/** Loads the clients of the analytics services. Until then the loggers queue their events. */
export const connectAnalytics = async () => {
  // The clients connect side by side, so a slow one doesn't hold up the others. If one fails, the
  // returned promise rejects, but the remaining connections still run on.
  await Promise.all([
    AppStatsigClient.connect(),
    authClient.connect(),
    communityClient.connect(),
    mixpanelClient.connect(() => openMixpanel(config.MIXPANEL_PROJECT_TOKEN)),
  ])
}
