import {storage} from '@/model/store/storage/storage'

const key = 'restartedAt'
/** Milliseconds; a restart that never came must not count for a later start. */
const longest = 10_000

export const noteRestart = () => storage.set(key, String(Date.now()))

/** Once: whether the app itself has started this script anew, instead of the person. */
export const takeOwnRestart = () => {
  const isOwn = Date.now() - Number(storage.getString(key) ?? 0) < longest
  storage.remove(key)
  return isOwn
}
