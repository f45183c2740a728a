import {storage} from '@/model/store/storage/storage'

const key = 'restartedAt'
/** Milliseconds; a restart that never came must not count for a later start. */
const longest = 10_000

let answer: boolean | undefined

export const noteRestart = () => storage.set(key, String(Date.now()))

/** Whether the app itself has started this script anew, instead of the person. */
export const isOwnRestart = () => {
  if (answer === undefined) {
    answer = Date.now() - Number(storage.getString(key) ?? 0) < longest
    storage.remove(key)
  }
  return answer
}
