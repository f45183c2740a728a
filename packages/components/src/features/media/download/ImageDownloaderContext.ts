import {createContext, useContext} from 'react'

type DownloadOptions = {
  /** The file stays in the app's cache, where whoever asked deletes it. */
  skipAddingToMedia?: boolean
}
export type Download = {localUri: string}

export type ImageDownloader = {
  deleteDownload: (localUri: string) => Promise<void>
  /** Saves a photo or video on the device. It never fails: the callbacks and the answer tell. */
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
