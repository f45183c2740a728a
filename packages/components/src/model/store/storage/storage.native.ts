import {deviceStorage} from './deviceStorage.native'
import type {KeyValueStorage} from './KeyValueStorage'

/**
 * Changes that a full device hasn't stored. They are repeated with the next change, and lost when the app
 * closes. Undefined for removed values.
 */
const pending = new Map<string, string | undefined>()

const isStored = (key: string, text: string | undefined) => {
  if (text === undefined) return deviceStorage().remove(key) || !deviceStorage().contains(key)
  try {
    deviceStorage().set(key, text)
    return true
  } catch {
    return false
  }
}

const change = (key: string, text?: string) => {
  pending.set(key, text)
  for (const [pendingKey, value] of pending) {
    if (isStored(pendingKey, value)) pending.delete(pendingKey)
  }
}

/** Persistent storage on the device. */
export const storage: KeyValueStorage = {
  getString: key => (pending.has(key) ? pending.get(key) : deviceStorage().getString(key)),
  remove: key => change(key),
  set: change,
}
