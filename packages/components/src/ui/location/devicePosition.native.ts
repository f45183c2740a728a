import {
  Accuracy,
  getCurrentPositionAsync,
  getForegroundPermissionsAsync,
  requestForegroundPermissionsAsync,
} from 'expo-location'

/** In decimal degrees. */
export type DevicePosition = {lat: number; long: number}

export const isLocationAllowed = async (): Promise<boolean> =>
  (await getForegroundPermissionsAsync()).granted

/**
 * If location services are off, Android can offer to turn them on. Only do so when the user has asked for the
 * location.
 */
export const readDevicePosition = async (isUserRequest = false): Promise<DevicePosition> => {
  const {coords} = await getCurrentPositionAsync({
    accuracy: Accuracy.Balanced,
    mayShowUserSettingsDialog: isUserRequest,
  })
  return {lat: coords.latitude, long: coords.longitude}
}

/** The system only asks if the user hasn't decided permanently. */
export const askForLocation = async (): Promise<boolean> =>
  (await requestForegroundPermissionsAsync()).granted
