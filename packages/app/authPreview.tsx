import './src/start/environment'
import {QueryClientProvider} from '@tanstack/react-query'
import {BuildSettings} from '@zorvi/components/src/config/settings'
import {GetZorviConfig} from '@zorvi/components/src/config/ZorviConfig'
import {ZorviConfigContextProvider} from '@zorvi/components/src/config/ZorviConfigContext'
import {AuthGate} from '@zorvi/components/src/features/auth/AuthGate'
import {AppSocialAuth} from '@zorvi/components/src/features/auth/AppSocialAuth'
import {SocialAuthContext} from '@zorvi/components/src/features/auth/SocialAuthContext'
import {LoggingContext} from '@zorvi/components/src/features/analytics/LoggingContext'
import {LoggingService} from '@zorvi/components/src/features/analytics/LoggingService'
import {CreateAccountModal} from '@zorvi/components/src/features/auth/login/CreateAccountModal'
import {LoginAndRegistrationForm} from '@zorvi/components/src/features/auth/login/LoginAndRegistrationForm'
import {PhoneVerificationDialog} from '@zorvi/components/src/features/auth/phoneVerification/PhoneVerificationDialog'
import {AppPhoneVerificationAdapter} from '@zorvi/components/src/features/auth/phoneVerification/AppPhoneVerificationAdapter'
import {createQueryClient} from '@zorvi/components/src/features/data/queryClient'
import {UseFirebaseEmulators} from '@zorvi/components/src/features/data/UseFirebaseEmulators'
import {startAppStore} from '@zorvi/components/src/features/root/startAppStore'
import {RestoreGate} from '@zorvi/components/src/features/store/RestoreGate'
import {ContentDimensionsProvider} from '@zorvi/components/src/ui/layout/ContentDimensions'
import {NewPalette} from '@zorvi/components/src/ui/look/palette'
import {ZorviTheme} from '@zorvi/components/src/ui/look/theme'
import {SnackbarProvider} from '@zorvi/components/src/ui/overlays/SnackbarProvider'
import {FullScreenToastContextProvider} from '@zorvi/components/src/ui/overlays/useFullScreenToast'
import {startTranslations} from '@zorvi/components/src/ui/translations/startTranslations'
import {registerRootComponent} from 'expo'
import {useState} from 'react'
import {Text, View} from 'react-native'
import {GestureHandlerRootView} from 'react-native-gesture-handler'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider as StoreProvider} from 'react-redux'

startTranslations()
UseFirebaseEmulators('localhost')
const client = createQueryClient()
const config = GetZorviConfig(BuildSettings.BUILD_VARIANT)
const social = new AppSocialAuth(config)
const events: unknown[] = []
Reflect.set(globalThis, 'events', events)
const say = (...args: unknown[]) => {
  events.push(args)
}
const logger = new LoggingService({
  page: {
    flush() {},
    logError: say,
    logEvent: say,
    logFatal: say,
    logWarning: say,
    setCurrentScreen() {},
  },
})
const params = new URLSearchParams(globalThis.location?.search)

function Screen() {
  const [done, setDone] = useState('')
  const mode = params.get('mode') === 'login' ? 'login' : 'registration'
  const context = params.get('context') ?? 'welcome'
  const event = {name: 'Walk by the river'}
  if (params.get('verify') && done) {
    return (
      <PhoneVerificationDialog
        onDismiss={() => setDone('')}
        verificationAdapter={AppPhoneVerificationAdapter}
        visible
      />
    )
  }
  if (params.get('modal')) {
    return (
      <CreateAccountModal
        context={context}
        event={event}
        onDismiss={() => {}}
        onSuccess={setDone}
        visible={!done}
      />
    )
  }
  return (
    <View style={{backgroundColor: NewPalette.bg, flex: 1}}>
      <LoginAndRegistrationForm
        alignCenter={!params.get('left')}
        context={context}
        event={event}
        mode={mode}
        onComplete={setDone}
      />
      {done ? <Text testID="done">{done}</Text> : null}
    </View>
  )
}

function App() {
  const {persistor, store} = startAppStore()
  Reflect.set(globalThis, 'store', store)
  return (
    <QueryClientProvider client={client}>
      <GestureHandlerRootView style={{flex: 1}}>
        <ContentDimensionsProvider>
          <ZorviConfigContextProvider config={config}>
            <StoreProvider store={store}>
              <LoggingContext.Provider value={logger}>
                <SafeAreaProvider>
                  <RestoreGate persistor={persistor}>
                    <SocialAuthContext.Provider value={social}>
                      <PaperProvider theme={ZorviTheme}>
                        <FullScreenToastContextProvider>
                          <SnackbarProvider>
                            <AuthGate>
                              <Screen />
                            </AuthGate>
                          </SnackbarProvider>
                        </FullScreenToastContextProvider>
                      </PaperProvider>
                    </SocialAuthContext.Provider>
                  </RestoreGate>
                </SafeAreaProvider>
              </LoggingContext.Provider>
            </StoreProvider>
          </ZorviConfigContextProvider>
        </ContentDimensionsProvider>
      </GestureHandlerRootView>
    </QueryClientProvider>
  )
}
registerRootComponent(App)
