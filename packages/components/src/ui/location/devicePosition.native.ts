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

export const readDevicePosition = async (): Promise<DevicePosition> => {
  const {coords} = await getCurrentPositionAsync({accuracy: Accuracy.Balanced})
  return {lat: coords.latitude, long: coords.longitude}
}

/** The system asks only while it has no lasting answer. */
export const askForLocation = async (): Promise<boolean> =>
  (await requestForegroundPermissionsAsync()).granted

export const openAppSettings = (): Promise<void> => Linking.openSettings()
