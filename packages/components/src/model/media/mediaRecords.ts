/** A file of a photo or video. Sizes are in pixels; 0 or absent means unknown. */
export type MediaMetadata = {
  contentType?: string
  dimensionsHeight?: number
  dimensionsWidth?: number
  /** The download URL, or a local URI while the file is being uploaded. */
  url?: string
}

/** A photo or video in several sizes. A video may include preview images. */
export type MediaRecord = {
  communityId?: string
  creationTimestamp?: number
  imageHighRes?: MediaMetadata
  imageLowRes?: MediaMetadata
  imageMediumRes?: MediaMetadata
  imageOriginalRes?: MediaMetadata
  ownerId?: string
  photoId?: string
  video?: MediaMetadata
  /** Plays on more devices than `video`. */
  videoHighCompatibility?: MediaMetadata
}

/** Whether a URI refers to a file on this device. */
export const isLocalAddress = (uri = '') => /^(blob|data|file):/.test(uri)

/** Whether a photo is still being uploaded, so that only this device has it. */
export const isUploading = (photo?: MediaRecord) =>
  !photo?.creationTimestamp && isLocalAddress(photo?.imageHighRes?.url)

export type CommunityAlbumRecord = {
  albumId?: string
  albumName?: string
  communityId?: string
  /** When each photo was added, by photo id. */
  photos?: Record<string, number>
}

/** The id of the album that contains all photos of a group. */
export const AllPhotosAlbumId = 'all'
