import type {KeyValueStorage} from './KeyValueStorage'

const memory = new Map<string, string>()

const memoryStorage: KeyValueStorage = {
  getString: key => memory.get(key),
  remove: key => void memory.delete(key),
  set: (key, text) => void memory.set(key, text),
}

/** Even reading `localStorage` throws if the browser blocks storage for the page. */
const browserStorage = () => {
  try {
    return globalThis.localStorage
  } catch {
    return undefined
  }
}

/** Persistent storage in the browser's `localStorage`, or in memory if that is unavailable. */
export const storage: KeyValueStorage = {
  getString: key => {
    const local = browserStorage()
    return local ? (local.getItem(key) ?? undefined) : memoryStorage.getString(key)
  },
  remove: key => {
    const local = browserStorage()
    if (local) local.removeItem(key)
    else memoryStorage.remove(key)
  },
  set: (key, text) => {
    const local = browserStorage()
    if (local) local.setItem(key, text)
    else memoryStorage.set(key, text)
  },
}
