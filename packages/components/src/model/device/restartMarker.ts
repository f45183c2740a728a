import {storage} from '@/model/store/storage/storage'

const key = 'restartedAt'
/** In milliseconds. An older marker belongs to a restart that never happened. */
const maxRestartTime = 10_000

export const setRestartMarker = () => storage.set(key, String(Date.now()))

/** Returns whether the app has just restarted itself, and removes the marker. */
export const takeRestartMarker = () => {
  const isRecent = Date.now() - Number(storage.getString(key) ?? 0) < maxRestartTime
  storage.remove(key)
  return isRecent
}
