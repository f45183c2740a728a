import {createContext, useContext} from 'react'

type DownloadOptions = {
  /** Downloads only to the app's cache. The caller deletes the file. */
  skipAddingToMedia?: boolean
}
export type Download = {localUri: string}

export type ImageDownloader = {
  deleteDownload: (localUri: string) => Promise<void>
  /**
   * Saves a photo or video on the device. Never rejects: errors call `onError` and resolve with
   * undefined.
   */
  download: (
    imageUri: string,
    contentType: string,
    onSuccess?: () => void,
    onError?: () => void,
    options?: DownloadOptions,
  ) => Promise<Download | undefined>
}

export const NullDownloader: ImageDownloader = {
  deleteDownload: async () => undefined,
  download: async () => undefined,
}

export const ImageDownloaderContext = createContext(NullDownloader)

export const useImageDownloader = () => useContext(ImageDownloaderContext)
