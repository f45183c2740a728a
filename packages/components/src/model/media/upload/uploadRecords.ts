import type {MediaMetadata} from '../mediaRecords'

export type UploadedMedia = {
  contentType: string
  downloadUrl: string
  height: number
  mediaId: string
  storageBucket: string
  storagePath: string
  /** Absent for files outside of the app's storage. */
  storageProvider?: string
  success: true
  width: number
}

export type UploadResult = UploadedMedia | {success: false}

/** What is known about an upload when it starts. */
export type UploadMetadata = {
  contentType: string
  height: number
  localUri: string
  /** The media id of the upload. */
  photoId: string
  /** A preview image, for videos. */
  thumbnail?: MediaMetadata
  width: number
}
