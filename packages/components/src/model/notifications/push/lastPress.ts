import {storage} from '@/model/store/storage/storage'

const lastOpenedKey = 'lastOpenedNotification'

/** Android may report the same press twice, and again at the next start of the app. */
export const isRepeatedPress = (id: string) => {
  if (!id) return false
  if (storage.getString(lastOpenedKey) === id) return true
  storage.set(lastOpenedKey, id)
  return false
}

/** A new notification may reuse the id of a pressed one, and must be pressable again. */
export const allowPressAgain = (id = '') => {
  if (id && storage.getString(lastOpenedKey) === id) storage.remove(lastOpenedKey)
}
