import {brand, modelName, osBuildFingerprint, osName, osVersion} from 'expo-device'
import {Device} from '../../../data/device'

/** What the back end weighs before it lets a message be sent; nothing when it can't be read. */
export const resolveDeviceDetails = async () => {
  try {
    return {
      brand,
      // Phones no longer tell it to apps.
      carrier: '',
      fingerprint: osBuildFingerprint ?? '',
      isEmulator: await Device.isEmulator().catch(() => false),
      model: modelName,
      systemName: osName,
      systemVersion: osVersion,
      version: Device.appVersion,
    }
  } catch {
    return undefined
  }
}
