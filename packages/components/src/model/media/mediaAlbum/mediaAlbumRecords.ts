import type {MediaMetadata, MediaRecord} from '../mediaRecords'
import type {UploadedMedia} from '../upload/uploadRecords'

/** The kind of record that owns an album. */
export const MediaAlbumEntityType = {Community: 'Community', Event: 'Event'} as const
export type MediaAlbumEntityType = (typeof MediaAlbumEntityType)[keyof typeof MediaAlbumEntityType]

/** Where an entry came from. */
export const MediaAlbumUploadSource = {
  MediaAlbum: 'MediaAlbum',
  TopicMessage: 'TopicMessage',
} as const
export type MediaAlbumUploadSource =
  (typeof MediaAlbumUploadSource)[keyof typeof MediaAlbumUploadSource]

export type MediaAlbumEntry = {
  addedAt: number
  media: MediaRecord
  /** The newest entries have the highest. */
  order: number
  uploadSource: MediaAlbumUploadSource
}

export type MediaAlbumResponse = {
  album: {id: string}
  entries: MediaAlbumEntry[]
  /** Of the whole album, however many entries were asked for. */
  totalEntryCount: number
}

/** An album and whose it is. */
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
