import {QueryClientProvider} from '@tanstack/react-query'
import {lazy, type ReactNode, Suspense, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {GestureHandlerRootView} from 'react-native-gesture-handler'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider as StoreProvider} from 'react-redux'
import {GALLERY_ENABLED} from '@/config/galleryEnabled'
import {LaunchArgumentOverrides} from '@/config/LaunchArgumentOverrides'
import {BuildSettings} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {ZorviConfigContextProvider} from '@/config/ZorviConfigContext'
import {AuthGate} from '@/features/auth/AuthGate'
import {EmailVerificationResult} from '@/features/auth/emailVerification/EmailVerificationResult'
import {SignInEmailListeners} from '@/features/auth/emailVerification/SignInEmailListeners'
import {AppSocialAuth} from '@/features/auth/social/AppSocialAuth'
import {SocialAuthContext} from '@/features/auth/social/SocialAuthContext'
import {GroupFeedbackModal} from '@/features/content/feedback/GroupFeedbackModal'
import {AppImageDownloaderContextProvider} from '@/features/media/download/AppImageDownloaderContextProvider'
import {NotificationPrompt} from '@/features/notifications/prompts/NotificationPrompt'
import {MemberModalsProvider} from '@/features/shell/MemberModalsProvider'
import {Navigator} from '@/features/shell/Navigator'
import {ReadyToNavigateGuard} from '@/features/shell/ReadyToNavigateGuard'
import {StatsigProvider} from '@/model/analytics/experiments/StatsigProvider'
import {LoggingServiceProvider} from '@/model/analytics/LoggingServiceProvider'
import {PerformanceProfilerWrapper} from '@/model/analytics/PerformanceProfilerWrapper'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {releaseRequests} from '@/model/data/deferredRequests'
import {DynamicLinksServiceProvider} from '@/model/data/shortLinks/DynamicLinksServiceProvider'
import {handleAppTouched} from '@/model/device/systemWindows'
import {useIsInForeground} from '@/model/device/useIsInForeground'
import {AddToCalendar, AddToCalendarContext} from '@/model/events/calendar/AddToCalendar'
import {AppImageUploader} from '@/model/media/upload/AppImageUploader'
import {ImageUploaderContext} from '@/model/media/upload/ImageUploaderContext'
import {AppZorviNavigation} from '@/model/navigation/AppZorviNavigation'
import {ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {analyticsSelectors} from '@/model/root/analyticsSelectors'
import {startAppStore} from '@/model/root/startAppStore'
import {RestoreGate} from '@/model/store/RestoreGate'
import type {AppDispatch} from '@/model/store/thunk'
import {DemoContextProvider} from '@/ui/demo/DemoContext'
import {KeyboardProvider} from '@/ui/keyboard/KeyboardProvider'
import {SideInsets} from '@/ui/layout/SideInsets'
import {ContentDimensionsProvider} from '@/ui/layout/ContentDimensions'
import {updateWindowSize} from '@/ui/layout/updateWindowSize'
import {NewPalette} from '@/ui/look/palette'
import {OverlayHost} from '@/ui/overlays/layers/OverlayHost'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {FullScreenToastContextProvider} from '@/ui/overlays/useFullScreenToast'
import {ErrorBoundaries} from './errors/ErrorBoundaries'
import {ResetForE2ETest} from './errors/ResetForE2ETest'
import {Bootstrap} from './start/Bootstrap'
import {hideSplash} from './start/splash'
import {useFunctionsContext} from './start/useFunctionsContext'
import {AppUpdateModal} from './updates/AppUpdateModal'
import {UpdatingZorviScreen} from './updates/UpdatingZorviScreen'

const createServices = (dispatch: AppDispatch) => {
  const config = GetZorviConfig(BuildSettings.BUILD_VARIANT)
  if (LaunchArgumentOverrides.useFirebaseEmulators) {
    config.E2E_TEST_MODE = true
    config.ANIMATIONS_DISABLED = LaunchArgumentOverrides.disableAnimations ?? false
  }
  return {
    config,
    navigation: new AppZorviNavigation(config, dispatch),
    queryClient: createQueryClient(),
    socialAuth: new AppSocialAuth(config),
  }
}

/** Whether the first screen is visible. Components and requests that aren't needed for it wait until then. */
const useFirstScreen = () => {
  const [isShown, setIsShown] = useState(false)
  const handleShown = () => {
    setIsShown(true)
    releaseRequests()
  }
  const handleReady = () => {
    hideSplash()
    // `onReady` is called before the screen is painted.
    if (!isShown) requestAnimationFrame(() => setTimeout(handleShown))
  }
  return {isShown, handleReady}
}

const GlobalComponents = () => (
  <>
    <Bootstrap />
    <AppUpdateModal />
    <NotificationPrompt />
    <SignInEmailListeners />
    <EmailVerificationResult />
    <GroupFeedbackModal />
  </>
)

/**
 * Compares the environment variable itself, which Metro replaces at build time, so that other variants don't
 * include the gallery.
 */
const GalleryApp = lazy(async () => ({
  default:
    process.env.EXPO_PUBLIC_BUILD_VARIANT === 'alpha'
      ? (await import('./GalleryApp')).GalleryApp
      : () => null,
}))

/** Nests the providers, outermost first. Each can only use those before it. */
const nestProviders = (providers: ((content: ReactNode) => ReactNode)[], screens: ReactNode) =>
  providers.reduceRight((content, provider) => provider(content), screens)

type AppProps = {
  /** The system may start the app in the background for a push notification. */
  isHeadless?: boolean
  /** The link that opened this window, passed by the native code on iOS; empty if there was none. */
  link?: string
}

export function App(props: AppProps) {
  if (!GALLERY_ENABLED) return <MainApp {...props} />
  return (
    <Suspense>
      <GalleryApp />
    </Suspense>
  )
}

function MainApp({isHeadless = false, link}: AppProps) {
  const {persistor, store, storePersistSpanDone} = startAppStore()
  const isActive = useIsInForeground()
  const [services] = useState(() => createServices(store.dispatch))
  const {isShown, handleReady} = useFirstScreen()
  useFunctionsContext(services.config)

  // On iOS, `isHeadless` is always true at start-up. Once rendered, the app stays rendered in the background.
  const [hasBeenActive, setHasBeenActive] = useState(isActive)
  if (isActive && !hasBeenActive) setHasBeenActive(true)
  if (isHeadless && !hasBeenActive) return null
  const {config, navigation, queryClient, socialAuth} = services
  return nestProviders(
    [
      content => <QueryClientProvider client={queryClient}>{content}</QueryClientProvider>,
      content => (
        <GestureHandlerRootView
          onLayout={updateWindowSize}
          onTouchStart={handleAppTouched}
          style={styles.fill}
        >
          {content}
        </GestureHandlerRootView>
      ),
      content => <ContentDimensionsProvider>{content}</ContentDimensionsProvider>,
      content => <View style={styles.root}>{content}</View>,
      content => <ZorviConfigContextProvider config={config}>{content}</ZorviConfigContextProvider>,
      content => <StoreProvider store={store}>{content}</StoreProvider>,
      content => <StatsigProvider>{content}</StatsigProvider>,
      content => <ResetForE2ETest>{content}</ResetForE2ETest>,
      content => (
        <LoggingServiceProvider selectors={analyticsSelectors}>{content}</LoggingServiceProvider>
      ),
      content => (
        <PerformanceProfilerWrapper errorSampleRate={0.1} sampleRate={0.01}>
          {content}
        </PerformanceProfilerWrapper>
      ),
      content => <SafeAreaProvider>{content}</SafeAreaProvider>,
      content => <SideInsets>{content}</SideInsets>,
      content => <KeyboardProvider>{content}</KeyboardProvider>,
      content => <ErrorBoundaries>{content}</ErrorBoundaries>,
      content => (
        <RestoreGate onBeforeLift={storePersistSpanDone} persistor={persistor}>
          {content}
        </RestoreGate>
      ),
      content => <SocialAuthContext value={socialAuth}>{content}</SocialAuthContext>,
      content => <DynamicLinksServiceProvider>{content}</DynamicLinksServiceProvider>,
      content => <AddToCalendarContext value={AddToCalendar}>{content}</AddToCalendarContext>,
      content => <ZorviNavigationProvider value={navigation}>{content}</ZorviNavigationProvider>,
      content => <AppImageDownloaderContextProvider>{content}</AppImageDownloaderContextProvider>,
      content => <ImageUploaderContext value={AppImageUploader}>{content}</ImageUploaderContext>,
      content => <MemberModalsProvider>{content}</MemberModalsProvider>,
      content => <OverlayHost>{content}</OverlayHost>,
      content => <FullScreenToastContextProvider>{content}</FullScreenToastContextProvider>,
      content => <SnackbarProvider>{content}</SnackbarProvider>,
      content => <DemoContextProvider>{content}</DemoContextProvider>,
      content => <ReadyToNavigateGuard>{content}</ReadyToNavigateGuard>,
      content => <AuthGate>{content}</AuthGate>,
    ],
    <>
      <Navigator linkOfWindow={link} onReady={handleReady}>
        {isShown && <UpdatingZorviScreen saveState={persistor.flush} />}
      </Navigator>
      {isShown && <GlobalComponents />}
    </>,
  )
}

const styles = StyleSheet.create({
  fill: {flex: 1},
  root: {backgroundColor: NewPalette.bg, flex: 1},
})
