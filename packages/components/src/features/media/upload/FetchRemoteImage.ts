import {downloadToCache} from '@/model/media/files/cacheFiles'

/** A remote picture as a local file. Local ones, and what can't be fetched, stay as they are. */
export const FetchRemoteImage = async (uri: string) => {
  if (!/^https?:/i.test(uri)) return uri
  try {
    return await downloadToCache(uri, '')
  } catch {
    return uri
  }
}
