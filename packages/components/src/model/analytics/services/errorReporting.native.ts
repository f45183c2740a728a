// Metro runs an imported module when one of its exports is first used, so without a key none of the
// Sentry library runs.
import {
  captureException,
  getIsolationScope,
  init,
  reactNavigationIntegration,
  setTag,
  setUser,
  startInactiveSpan,
  wrap,
} from '@sentry/react-native'
import type {ComponentType} from 'react'
import {Platform} from 'react-native'
import {BuildSettings} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import type {EventProperties} from '../eventProperties'
import {withoutSecrets} from '../withoutSecrets'
import type {ErrorLevel, ErrorUser, NavigationContainerReference} from './serviceClients'
import {openErrorSink} from './sinks'

const {BUILD_VARIANT, BUILD_VARIANT_STRING} = BuildSettings
const {SENTRY_DSN} = GetZorviConfig(BUILD_VARIANT)
const sink = SENTRY_DSN ? null : openErrorSink()

let lastUser: ErrorUser | undefined
let navigation: ReturnType<typeof reactNavigationIntegration> | undefined

export const safeInitSentry = () => {
  if (!SENTRY_DSN || navigation) return
  navigation = reactNavigationIntegration({
    enableTimeToInitialDisplay: true,
    routeChangeTimeoutMs: 5000,
  })
  init({
    appHangTimeoutInterval: 5,
    beforeBreadcrumb: breadcrumb => withoutSecrets(breadcrumb),
    beforeSend: event => ({
      ...event,
      exception: withoutSecrets(event.exception),
      extra: withoutSecrets(event.extra),
      message: withoutSecrets(event.message),
      request: withoutSecrets(event.request),
    }),
    beforeSendSpan: span => ({
      ...span,
      ...withoutSecrets({data: span.data, description: span.description}),
    }),
    dsn: SENTRY_DSN,
    enableAppStartTracking: true,
    enableAutoPerformanceTracing: true,
    enableAutoSessionTracking: true,
    enableNativeFramesTracking: true,
    // iOS adds the queries of all requests, such as tokens of private photos, and skips `beforeBreadcrumb`.
    enableNetworkBreadcrumbs: false,
    enableStallTracking: true,
    enableUserInteractionTracing: true,
    environment: BUILD_VARIANT_STRING,
    integrations: [navigation],
    tracesSampleRate: 0.01,
  })
  setTag('env', BUILD_VARIANT_STRING)
  setTag('platform', Platform.OS)
}

/** Sentry would add the text that the user touches to error reports, such as private messages. */
const touchEventBoundaryProps = {maxComponentTreeSize: 0}

export const safeWrapSentry = <Props extends Record<string, unknown>>(
  component: ComponentType<Props>,
): ComponentType<Props> => (SENTRY_DSN ? wrap(component, {touchEventBoundaryProps}) : component)

export const safeRegisterSentryNavigationContainer = (container: NavigationContainerReference) => {
  navigation?.registerNavigationContainer(container)
}

export const reportError = (error: unknown, level: ErrorLevel, tags: EventProperties) => {
  if (!SENTRY_DSN) return sink?.reportError(error, level, tags)
  const texts = Object.entries(tags).map(([name, value]) => [name, String(value)])
  captureException(error, {level, tags: Object.fromEntries(texts)})
}

export const setErrorUser = (user: ErrorUser) => {
  if (!SENTRY_DSN) return sink?.setUser(user)
  // Breadcrumbs of the previous user must not appear in the next user's errors.
  if (lastUser && !lastUser.anon && lastUser.id !== user.id) getIsolationScope().clearBreadcrumbs()
  lastUser = user
  setUser(user)
}

/** Starts a performance span and returns a function that ends it. */
export const startPerformanceSpan = (name: string) => {
  const span = SENTRY_DSN ? startInactiveSpan({name}) : undefined
  return () => span?.end()
}
