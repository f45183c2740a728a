import {QueryClientProvider} from '@tanstack/react-query'
import {BuildSettings} from '@zorvi/components/src/config/settings'
import {GetZorviConfig} from '@zorvi/components/src/config/ZorviConfig'
import {ZorviConfigContextProvider} from '@zorvi/components/src/config/ZorviConfigContext'
import {createQueryClient} from '@zorvi/components/src/features/data/queryClient'
import {UseFirebaseEmulators} from '@zorvi/components/src/features/data/UseFirebaseEmulators'
import {startAppStore} from '@zorvi/components/src/features/root/startAppStore'
import {RestoreGate} from '@zorvi/components/src/features/store/RestoreGate'
import {ControlsPage} from '@zorvi/components/src/ui/gallery/ControlsPage'
import {ContentDimensionsProvider} from '@zorvi/components/src/ui/layout/ContentDimensions'
import {ZorviTheme} from '@zorvi/components/src/ui/look/theme'
import {SnackbarProvider} from '@zorvi/components/src/ui/overlays/SnackbarProvider'
import {FullScreenToastContextProvider} from '@zorvi/components/src/ui/overlays/useFullScreenToast'
import {startTranslations} from '@zorvi/components/src/ui/translations/startTranslations'
import {GestureHandlerRootView} from 'react-native-gesture-handler'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider as StoreProvider} from 'react-redux'

startTranslations()
UseFirebaseEmulators('localhost')
const client = createQueryClient()
const config = GetZorviConfig(BuildSettings.BUILD_VARIANT)

export function App() {
  const {persistor, store} = startAppStore()
  const group = new URLSearchParams(globalThis.location?.search).get('group') ?? undefined
  return (
    <QueryClientProvider client={client}>
      <GestureHandlerRootView style={{flex: 1}}>
        <ContentDimensionsProvider>
          <ZorviConfigContextProvider config={config}>
            <StoreProvider store={store}>
              <SafeAreaProvider>
                <RestoreGate persistor={persistor}>
                  <PaperProvider theme={ZorviTheme}>
                    <FullScreenToastContextProvider>
                      <SnackbarProvider>
                        <ControlsPage group={group} />
                      </SnackbarProvider>
                    </FullScreenToastContextProvider>
                  </PaperProvider>
                </RestoreGate>
              </SafeAreaProvider>
            </StoreProvider>
          </ZorviConfigContextProvider>
        </ContentDimensionsProvider>
      </GestureHandlerRootView>
    </QueryClientProvider>
  )
}
