import {storage} from '@/model/store/storage/storage'

/** Device storage for the gallery's own state. */
export const galleryStorage = {
  getItem: async (key: string) => storage.getString(key),
  setItem: async (key: string, text: string) => {
    storage.set(key, text)
    return true
  },
}
