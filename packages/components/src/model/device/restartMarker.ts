import {storage} from '@/model/store/storage/storage'

const key = 'restartedAt'
/** Milliseconds; a restart that never came must not count for a later start. */
const maxRestartTime = 10_000

export const setRestartMarker = () => storage.set(key, String(Date.now()))

/** Once: whether the app itself has started this script anew, instead of the person. */
export const takeRestartMarker = () => {
  const isRecent = Date.now() - Number(storage.getString(key) ?? 0) < maxRestartTime
  storage.remove(key)
  return isRecent
}
