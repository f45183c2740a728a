import {storage} from '@/model/store/storage/storage'

const lastOpenedKey = 'lastOpenedNotification'

/** Android may tell of one press twice, and again at the next start. */
export const isRepeatedPress = (id: string) => {
  if (!id) return false
  if (storage.getString(lastOpenedKey) === id) return true
  storage.set(lastOpenedKey, id)
  return false
}

/** News of the same subject may come under the same id, and are there to be pressed again. */
export const expectPress = (id = '') => {
  if (id && storage.getString(lastOpenedKey) === id) storage.remove(lastOpenedKey)
}
