import type {StoreStorage} from './StoreStorage'

export const createMemoryStoreStorage = (entries = new Map<string, string>()): StoreStorage => ({
  clear: async () => entries.clear(),
  readAll: async () => new Map<string, string>(entries),
  write: async changes => {
    for (const [key, text] of changes) {
      if (text === null) entries.delete(key)
      else entries.set(key, text)
    }
  },
})
