import {deviceStorage} from './deviceStorage.native'
import type {KeyValueStorage} from './KeyValueStorage'

/** Persistent storage on the device. */
export const storage: KeyValueStorage = {
  getString: key => deviceStorage().getString(key),
  remove: key => void deviceStorage().remove(key),
  set: (key, text) => deviceStorage().set(key, text),
}
