import {deviceStorage} from './deviceStorage.native'
import {StateEntryPrefix} from './StoredTree'
import type {StoredEntry, StoreStorage} from './StoreStorage'

const ownKeys = () =>
  deviceStorage()
    .getAllKeys()
    .filter(key => key.startsWith(StateEntryPrefix))

/** The MMKV storage contains the persisted state as well as other values. */
export const openStoreStorage = (): StoreStorage => ({
  clear: async () => ownKeys().forEach(key => deviceStorage().remove(key)),
  readAll: async () =>
    ownKeys().map((key): StoredEntry => [key, () => deviceStorage().getString(key) ?? '']),
  write: async changes => {
    for (const [key, text] of changes) {
      if (text === null) deviceStorage().remove(key)
      else deviceStorage().set(key, text)
    }
  },
})
