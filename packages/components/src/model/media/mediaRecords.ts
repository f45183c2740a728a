/** One stored file of a photo or video. Sizes are in pixels, 0 or absent while unknown. */
export type MediaMetadata = {
  contentType?: string
  dimensionsHeight?: number
  dimensionsWidth?: number
  /** Where the file lies: in the storage, or on this device while it is being uploaded. */
  url?: string
}

/** One photo or video with its renditions; a video may bring stills of itself along. */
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

/** Whether an address leads to a file of this device. */
export const isLocalAddress = (uri = '') => /^(blob|data|file):/.test(uri)

/** Whether a photo is still on its way up: nobody else has it yet. */
export const isUploading = (photo?: MediaRecord) =>
  !photo?.creationTimestamp && isLocalAddress(photo?.imageHighRes?.url)

export type CommunityAlbumRecord = {
  albumId?: string
  albumName?: string
  communityId?: string
  /** When each photo was added, by photo id. */
  photos?: Record<string, number>
}

/** The album that lists every photo of its group. */
export const AllPhotosAlbumId = 'all'
