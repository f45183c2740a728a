import {getCarrierNameAsync} from 'expo-cellular'
import {brand, modelName, osBuildFingerprint, osName, osVersion} from 'expo-device'
import {Device} from '@/model/device/device'

/** What the back end weighs before it lets a message be sent; nothing when it can't be read. */
export const resolveDeviceDetails = async () => {
  try {
    const [carrier, isEmulator] = await Promise.all([
      // Only Android tells it.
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
