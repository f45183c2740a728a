import {getAndroidId, getIosIdForVendorAsync, nativeApplicationVersion} from 'expo-application'
import {isDevice} from 'expo-device'
import {Platform} from 'react-native'

export const Device = {
  appVersion: nativeApplicationVersion ?? '',
  getId: async (): Promise<string> =>
    (Platform.OS === 'ios' ? await getIosIdForVendorAsync() : getAndroidId()) ?? '',
  isEmulator: async (): Promise<boolean> => !isDevice,
}
