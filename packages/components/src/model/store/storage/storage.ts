import type {KeyValueStorage} from './KeyValueStorage'

/**
 * Values that the browser hasn't stored, because it blocks storage for the page or has no space left. They last
 * until the page closes.
 */
const memory = new Map<string, string>()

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
  getString: key => memory.get(key) ?? browserStorage()?.getItem(key) ?? undefined,
  remove: key => {
    memory.delete(key)
    browserStorage()?.removeItem(key)
  },
  set: (key, text) => {
    memory.set(key, text)
    try {
      globalThis.localStorage.setItem(key, text)
      memory.delete(key)
    } catch {
      // The value stays in memory.
    }
  },
}
