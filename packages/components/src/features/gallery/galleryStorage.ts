import {storage} from '@/model/store/storage/storage'

/** What the gallery keeps on the device. */
export const galleryStorage = {
  getItem: async (key: string) => storage.getString(key),
  setItem: async (key: string, text: string) => {
    storage.set(key, text)
    return true
  },
}
