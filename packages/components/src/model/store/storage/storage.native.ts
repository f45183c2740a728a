import {deviceStorage} from './deviceStorage.native'
import type {KeyValueStorage} from './KeyValueStorage'

/** Texts that the device keeps. */
export const storage: KeyValueStorage = {
  getString: key => deviceStorage().getString(key),
  remove: key => void deviceStorage().remove(key),
  set: (key, text) => deviceStorage().set(key, text),
}
