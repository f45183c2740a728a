import {downloadToCache} from '@/model/media/files/cacheFiles'
import {GetExtensionForMimeType} from '@/model/media/mimeTypes'

/**
 * Downloads a remote image and returns its local URI. Returns the given URI for local images and if
 * the download fails.
 */
export const FetchRemoteImage = async (uri: string, contentType = '') => {
  if (!/^https?:/i.test(uri)) return uri
  try {
    // On iOS, uploads derive the file's type from its extension.
    return await downloadToCache(uri, GetExtensionForMimeType(contentType))
  } catch {
    return uri
  }
}
