import {getAndroidId, getIosIdForVendorAsync, nativeApplicationVersion} from 'expo-application'
import {isDevice} from 'expo-device'
import {Platform} from 'react-native'

/** What this device says of itself. */
export const Device = {
  appVersion: nativeApplicationVersion ?? '',
  getId: async (): Promise<string> =>
    (Platform.OS === 'ios' ? await getIosIdForVendorAsync() : getAndroidId()) ?? '',
  /** Whether the app runs on an emulated phone. */
  isEmulator: async (): Promise<boolean> => !isDevice,
}
