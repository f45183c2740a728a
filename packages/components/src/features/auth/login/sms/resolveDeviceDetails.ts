import {getCarrierNameAsync} from 'expo-cellular'
import {brand, modelName, osBuildFingerprint, osName, osVersion} from 'expo-device'
import {Device} from '@/model/device/device'

/** Device details that the back end checks before it sends an SMS; undefined if they can't be read. */
export const resolveDeviceDetails = async () => {
  try {
    const [carrier, isEmulator] = await Promise.all([
      // Only available on Android.
      getCarrierNameAsync().catch(() => null),
      Device.isEmulator().catch(() => false),
    ])
    return {
      brand,
      carrier: carrier ?? '',
      fingerprint: osBuildFingerprint ?? '',
      isEmulator,
      model: modelName,
      systemName: osName,
      systemVersion: osVersion,
      version: Device.appVersion,
    }
  } catch {
    return undefined
  }
}
