import type {MediaMetadata, MediaRecord} from '../mediaRecords'
import type {UploadedMedia} from '../upload/uploadRecords'

/** The kind of record that owns an album. */
export const MediaAlbumEntityType = {Community: 'Community', Event: 'Event'} as const
export type MediaAlbumEntityType = (typeof MediaAlbumEntityType)[keyof typeof MediaAlbumEntityType]

/** Where an entry was uploaded. */
export const MediaAlbumUploadSource = {
  MediaAlbum: 'MediaAlbum',
  TopicMessage: 'TopicMessage',
} as const
export type MediaAlbumUploadSource =
  (typeof MediaAlbumUploadSource)[keyof typeof MediaAlbumUploadSource]

export type MediaAlbumEntry = {
  addedAt: number
  media: MediaRecord
  /** Newer entries have a higher order. */
  order: number
  uploadSource: MediaAlbumUploadSource
}

export type MediaAlbumResponse = {
  album: {id: string}
  entries: MediaAlbumEntry[]
  /** The number of entries in the whole album, regardless of the requested limit. */
  totalEntryCount: number
}

/** An album and the record that owns it. */
export type MediaAlbumReference = {
  albumId: string
  albumName: string
  entityId: string
  entityType: MediaAlbumEntityType
}

export type MediaAlbumEntriesRequest = MediaAlbumReference & {
  media: (UploadedMedia & {creationTimestamp: number; thumbnail?: MediaMetadata})[]
  type: 'mediaAlbumEntries'
  uploadSource: MediaAlbumUploadSource
}
