import {createAction} from '@reduxjs/toolkit'
import type {CommunityAlbumRecord, MediaRecord} from './mediaRecords'

type OfCommunity<Payload> = Payload & {communityId: string}
type OfThread<Payload> = Payload & {threadId: string}
/** `localUri`: the file on this device, which shows while the photo is still being uploaded. */
type OnePhoto = {localUri?: string; photo: MediaRecord; photoId: string}
type ManyPhotos = {media: Record<string, MediaRecord>}
type AlbumPhotos = OfCommunity<{albumId: string; photoIds: readonly string[]}>

export const ACTION_STORE_COMMUNITY_PHOTO = createAction<OfCommunity<OnePhoto>>(
  'photos/ACTION_STORE_COMMUNITY_PHOTO',
)
export const ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS = createAction<OfCommunity<ManyPhotos>>(
  'photos/ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS',
)
export const ACTION_STORE_PRIVATE_CHAT_PHOTO = createAction<OfThread<OnePhoto>>(
  'photos/ACTION_STORE_PRIVATE_CHAT_PHOTO',
)
export const ACTION_STORE_MULTIPLE_PRIVATE_CHAT_PHOTOS = createAction<OfThread<ManyPhotos>>(
  'photos/ACTION_STORE_MULTIPLE_PRIVATE_CHAT_PHOTOS',
)

/** Removes a photo whose upload has failed. */
export const ACTION_DROP_COMMUNITY_PHOTO = createAction<OfCommunity<{photoId: string}>>(
  'photos/ACTION_DROP_COMMUNITY_PHOTO',
)

/** Null for a deleted album. */
export const ACTION_STORE_COMMUNITY_ALBUM = createAction<
  OfCommunity<{album: CommunityAlbumRecord | null; albumId: string}>
>('photos/ACTION_STORE_COMMUNITY_ALBUM')
export const ACTION_ADD_ALBUM_PHOTOS = createAction<AlbumPhotos>('photos/ACTION_ADD_ALBUM_PHOTOS')
export const ACTION_REMOVE_ALBUM_PHOTOS = createAction<AlbumPhotos>(
  'photos/ACTION_REMOVE_ALBUM_PHOTOS',
)
