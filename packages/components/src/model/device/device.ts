import Constants from 'expo-constants'
import {storage} from '@/model/store/storage/storage'

const storageKey = 'DeviceId'

/** What this device says of itself. In a browser its id is made once and kept. */
export const Device = {
  get appVersion() {
    return Constants.expoConfig?.version ?? ''
  },
  getId: async (): Promise<string> => {
    const stored = storage.getString(storageKey)
    if (stored) return stored
    const id = crypto.randomUUID()
    storage.set(storageKey, id)
    return id
  },
  /** Whether the app runs on an emulated phone. */
  isEmulator: async (): Promise<boolean> => false,
}
