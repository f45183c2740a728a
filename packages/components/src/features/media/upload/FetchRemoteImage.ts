import {downloadToCache} from '@/model/media/files/cacheFiles'

/**
 * Downloads a remote image and returns its local URI. Returns the given URI for local images and if
 * the download fails.
 */
export const FetchRemoteImage = async (uri: string) => {
  if (!/^https?:/i.test(uri)) return uri
  try {
    return await downloadToCache(uri, '')
  } catch {
    return uri
  }
}
