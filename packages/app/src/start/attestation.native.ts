import {getApp} from '@react-native-firebase/app'
import {initializeAppCheck} from '@react-native-firebase/app-check'

/** Firebase App Check proves to the back end that requests come from the real app. */
export const startAttestation = () => {
  void initializeAppCheck(getApp(), {
    isTokenAutoRefreshEnabled: true,
    provider: {
      providerOptions: {
        android: {provider: 'playIntegrity'},
        apple: {provider: 'appAttestWithDeviceCheckFallback'},
      },
    },
  })
}
