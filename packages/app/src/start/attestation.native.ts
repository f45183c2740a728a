import {getApp} from '@react-native-firebase/app'
import {initializeAppCheck} from '@react-native-firebase/app-check'

/** Proves to the back end that its calls come from the real app. */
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
