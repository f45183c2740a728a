import Constants from 'expo-constants'
import {storage} from '@/model/store/storage/storage'

const storageKey = 'DeviceId'

/** Browsers have no device id, so a random one is created and stored. */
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
  isEmulator: async (): Promise<boolean> => false,
}
