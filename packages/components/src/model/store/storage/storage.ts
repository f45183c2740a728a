import type {KeyValueStorage} from './KeyValueStorage'

const memory = new Map<string, string>()

const inMemory: KeyValueStorage = {
  getString: key => memory.get(key),
  remove: key => void memory.delete(key),
  set: (key, text) => void memory.set(key, text),
}

/** Reading the property alone throws where a browser blocks the page's storage. */
const browserStorage = () => {
  try {
    return globalThis.localStorage
  } catch {
    return undefined
  }
}

/** Texts that the device keeps: the browser's local storage, or memory where there is none. */
export const storage: KeyValueStorage = {
  getString: key => {
    const local = browserStorage()
    return local ? (local.getItem(key) ?? undefined) : inMemory.getString(key)
  },
  remove: key => {
    const local = browserStorage()
    if (local) local.removeItem(key)
    else inMemory.remove(key)
  },
  set: (key, text) => {
    const local = browserStorage()
    if (local) local.setItem(key, text)
    else inMemory.set(key, text)
  },
}
