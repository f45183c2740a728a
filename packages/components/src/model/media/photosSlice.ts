import {createReducer, isAnyOf, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {SigningOutAction} from '@/model/auth/authActions'
import {GroupLost, UserLeftCommunity} from '@/model/groups/groupsActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {type CommunityAlbumRecord, isUploading, type MediaRecord} from './mediaRecords'
import {
  ACTION_ADD_ALBUM_PHOTOS,
  ACTION_DROP_COMMUNITY_PHOTO,
  ACTION_REMOVE_ALBUM_PHOTOS,
  ACTION_STORE_COMMUNITY_ALBUM,
  ACTION_STORE_COMMUNITY_PHOTO,
  ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS,
  ACTION_STORE_MULTIPLE_PRIVATE_CHAT_PHOTOS,
  ACTION_STORE_PRIVATE_CHAT_PHOTO,
} from './photosActions'

type Albums = Record<string, CommunityAlbumRecord>
type Photos = Record<string, MediaRecord>

/**
 * All maps have group or thread ids as their first key. The next load of photos starts at the most recent
 * timestamp.
 */
export type PhotosState = {
  FIELD_COMMUNITY_ALBUMS: Record<string, Albums>
  FIELD_COMMUNITY_PHOTOS: Record<string, Photos>
  FIELD_MOST_RECENT_COMMUNITY_PHOTO_TIMESTAMP: Record<string, number>
  FIELD_MOST_RECENT_PRIVATE_CHAT_PHOTO_TIMESTAMP: Record<string, number>
  FIELD_PRIVATE_CHAT_PHOTOS: Record<string, Photos>
}

const initialState: PhotosState = {
  FIELD_COMMUNITY_ALBUMS: {},
  FIELD_COMMUNITY_PHOTOS: {},
  FIELD_MOST_RECENT_COMMUNITY_PHOTO_TIMESTAMP: {},
  FIELD_MOST_RECENT_PRIVATE_CHAT_PHOTO_TIMESTAMP: {},
  FIELD_PRIVATE_CHAT_PHOTOS: {},
}

const fieldsOf = {
  chat: {
    newest: 'FIELD_MOST_RECENT_PRIVATE_CHAT_PHOTO_TIMESTAMP',
    photos: 'FIELD_PRIVATE_CHAT_PHOTOS',
  },
  group: {newest: 'FIELD_MOST_RECENT_COMMUNITY_PHOTO_TIMESTAMP', photos: 'FIELD_COMMUNITY_PHOTOS'},
} as const

/** Adds photos to plain frozen objects, because Immer's drafts are slow for thousands of them. */
const storePhotos = (
  state: PhotosState,
  owner: keyof typeof fieldsOf,
  ownerId: string,
  media: Photos,
) => {
  const fields = fieldsOf[owner]
  const stored = (original(state) ?? state)[fields.photos]?.[ownerId]
  const added: Photos = {}
  let newest = state[fields.newest]?.[ownerId] ?? 0
  for (const [photoId, photo] of Object.entries(media)) {
    const record = {...photo, ...(owner === 'group' && {communityId: ownerId}), photoId}
    added[photoId] = replaceEqualDeep(stored?.[photoId], record)
    newest = Math.max(newest, photo.creationTimestamp ?? 0)
  }
  // An empty entry means that there are no photos; a missing one means that they weren't loaded.
  if (stored && !Object.keys(added).length) return
  state[fields.photos] ??= {}
  state[fields.photos][ownerId] = Object.freeze({...stored, ...added})
  state[fields.newest] ??= {}
  if (newest > 0) state[fields.newest][ownerId] = newest
}

const albumsOf = (state: PhotosState, communityId: string): Albums =>
  (original(state) ?? state).FIELD_COMMUNITY_ALBUMS?.[communityId] ?? {}

const setAlbum = (
  state: PhotosState,
  communityId: string,
  albumId: string,
  album: CommunityAlbumRecord,
) => {
  const albums = albumsOf(state, communityId)
  state.FIELD_COMMUNITY_ALBUMS ??= {}
  state.FIELD_COMMUNITY_ALBUMS[communityId] = Object.freeze({...albums, [albumId]: album})
}

/**
 * The back end's album lacks photos that are still being uploaded, but the user already sees their tiles. All
 * tiles keep their position until the last upload has finished.
 */
const preserveUploadingPhotos = (
  state: PhotosState,
  communityId: string,
  stored: CommunityAlbumRecord | undefined,
  album: CommunityAlbumRecord,
): CommunityAlbumRecord => {
  const source = (original(state) ?? state).FIELD_COMMUNITY_PHOTOS?.[communityId] ?? {}
  const {photos = {}} = album
  const storedPhotos = stored?.photos ?? {}
  const isVisible = (photoId: string) => photoId in photos || isUploading(source[photoId])
  const storedIds = Object.keys(storedPhotos)
  if (!storedIds.some(photoId => !(photoId in photos) && isVisible(photoId))) return {...album}
  const addedAt = Object.fromEntries(
    Object.entries(storedPhotos).filter(([photoId]) => isVisible(photoId)),
  )
  // Added first to keep the key order, which decides between equal times, and last to keep the times.
  return {...album, photos: {...addedAt, ...photos, ...addedAt}}
}

const dropPhoto = (state: PhotosState, communityId: string, photoId: string) => {
  delete state.FIELD_COMMUNITY_PHOTOS?.[communityId]?.[photoId]
  for (const album of Object.values(state.FIELD_COMMUNITY_ALBUMS?.[communityId] ?? {})) {
    delete album.photos?.[photoId]
  }
}

export const PhotosReducer = createReducer(initialState, builder =>
  builder
    .addCase(ACTION_STORE_COMMUNITY_PHOTO, (state, {payload: {communityId, photo, photoId}}) =>
      storePhotos(state, 'group', communityId, {[photoId]: photo}),
    )
    .addCase(ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS, (state, {payload: {communityId, media}}) =>
      storePhotos(state, 'group', communityId, media),
    )
    .addCase(ACTION_STORE_PRIVATE_CHAT_PHOTO, (state, {payload: {photo, photoId, threadId}}) =>
      storePhotos(state, 'chat', threadId, {[photoId]: photo}),
    )
    .addCase(ACTION_STORE_MULTIPLE_PRIVATE_CHAT_PHOTOS, (state, {payload: {media, threadId}}) =>
      storePhotos(state, 'chat', threadId, media),
    )
    .addCase(ACTION_STORE_COMMUNITY_ALBUM, (state, {payload: {album, albumId, communityId}}) => {
      if (!album) {
        delete state.FIELD_COMMUNITY_ALBUMS?.[communityId]?.[albumId]
        return
      }
      const stored = albumsOf(state, communityId)[albumId]
      // Keeps the stored object if the album is equal, to avoid re-rendering.
      const changed = replaceEqualDeep(
        stored,
        preserveUploadingPhotos(state, communityId, stored, album),
      )
      if (changed !== stored) setAlbum(state, communityId, albumId, changed)
    })
    .addCase(ACTION_ADD_ALBUM_PHOTOS, (state, {payload: {albumId, communityId, photoIds}}) => {
      const album = albumsOf(state, communityId)[albumId]
      const now = Date.now()
      const added = Object.fromEntries(photoIds.map(photoId => [photoId, now]))
      const photos = {...added, ...album?.photos}
      setAlbum(state, communityId, albumId, {...(album ?? {albumId, communityId}), photos})
    })
    .addCase(ACTION_REMOVE_ALBUM_PHOTOS, (state, {payload: {albumId, communityId, photoIds}}) => {
      const album = albumsOf(state, communityId)[albumId]
      if (!album?.photos) return
      const photos = {...album.photos}
      for (const photoId of photoIds) delete photos[photoId]
      setAlbum(state, communityId, albumId, {...album, photos})
    })
    .addCase(ACTION_DROP_COMMUNITY_PHOTO, (state, {payload: {communityId, photoId}}) =>
      dropPhoto(state, communityId, photoId),
    )
    .addCase(AppColdStart, state => {
      // Uploads don't continue after a restart of the app.
      const photos = (original(state) ?? state).FIELD_COMMUNITY_PHOTOS ?? {}
      for (const [communityId, ofGroup] of Object.entries(photos)) {
        for (const photoId of Object.keys(ofGroup)) {
          if (isUploading(ofGroup[photoId])) dropPhoto(state, communityId, photoId)
        }
      }
    })
    .addMatcher(isAnyOf(GroupLost, UserLeftCommunity), (state, {payload: {communityId}}) => {
      delete state.FIELD_COMMUNITY_ALBUMS?.[communityId]
      delete state.FIELD_COMMUNITY_PHOTOS?.[communityId]
      delete state.FIELD_MOST_RECENT_COMMUNITY_PHOTO_TIMESTAMP?.[communityId]
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
