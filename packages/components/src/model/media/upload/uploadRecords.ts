import type {MediaMetadata} from '../mediaRecords'

export type UploadedMedia = {
  contentType: string
  downloadUrl: string
  height: number
  mediaId: string
  storageBucket: string
  storagePath: string
  /** Absent for what lies elsewhere. */
  storageProvider?: string
  success: true
  width: number
}

export type UploadResult = UploadedMedia | {success: false}

/** What is known of an upload from its start on. */
export type UploadMetadata = {
  contentType: string
  height: number
  localUri: string
  /** The media id of the upload. */
  photoId: string
  /** A still, for videos. */
  thumbnail?: MediaMetadata
  width: number
}
