import {
  Accuracy,
  getCurrentPositionAsync,
  getForegroundPermissionsAsync,
  requestForegroundPermissionsAsync,
} from 'expo-location'
import {Linking} from 'react-native'

/** Decimal degrees. */
export type DevicePosition = {lat: number; long: number}

export const isLocationAllowed = async (): Promise<boolean> =>
  (await getForegroundPermissionsAsync()).granted

/** Where the phone's positions are switched off, Android offers to change that: only to who has asked. */
export const readDevicePosition = async (isAsked = false): Promise<DevicePosition> => {
  const {coords} = await getCurrentPositionAsync({
    accuracy: Accuracy.Balanced,
    mayShowUserSettingsDialog: isAsked,
  })
  return {lat: coords.latitude, long: coords.longitude}
}

/** The system asks only while it has no lasting answer. */
export const askForLocation = async (): Promise<boolean> =>
  (await requestForegroundPermissionsAsync()).granted

export const openAppSettings = (): Promise<void> => Linking.openSettings()
