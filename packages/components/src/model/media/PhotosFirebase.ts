import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {type DatabaseSnapshot, FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners, ThreadListeners} from '@/model/data/database/Listeners'
import {loadAndSubscribe} from '@/model/data/database/loadAndSubscribe'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import type {AppThunk} from '@/model/store/thunk'
import type {CommunityAlbumRecord, MediaRecord} from './mediaRecords'
import {
  ACTION_ADD_ALBUM_PHOTOS,
  ACTION_REMOVE_ALBUM_PHOTOS,
  ACTION_STORE_COMMUNITY_ALBUM,
  ACTION_STORE_COMMUNITY_PHOTO,
  ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS,
  ACTION_STORE_MULTIPLE_PRIVATE_CHAT_PHOTOS,
  ACTION_STORE_PRIVATE_CHAT_PHOTO,
} from './photosActions'
import {
  LastPhotoTimestampForCommunitySelector,
  LastPhotoTimestampForPrivateChatSelector,
  type PhotosRootState,
} from './photosSelectors'

type Photos = Record<string, MediaRecord>

/** Removes the photos if `addedAt` is null. */
const changeAlbum = (
  communityId: string,
  albumId: string,
  photoIds: readonly string[],
  addedAt: object | null,
) => {
  const album = databasePath`/communityPhotoAlbums/${communityId}/${albumId}/photos`
  const changes = Object.fromEntries(photoIds.map(photoId => [photoId, addedAt]))
  return writeWhileConnected(() => FirebaseDatabase().ref(album).update(changes))
}

/** The photos and albums of groups, and the photos of private chats. */
export const PhotosFirebase = {
  addPhotosToAlbum:
    (communityId: string, albumId: string, photoIds: readonly string[]): AppThunk<Promise<void>> =>
    async dispatch => {
      if (!photoIds.length) return
      await changeAlbum(communityId, albumId, photoIds, FirebaseServerTimestamp())
      dispatch(ACTION_ADD_ALBUM_PHOTOS({albumId, communityId, photoIds}))
    },

  attachCommunityAlbumsListener:
    (communityId: string): AppThunk =>
    dispatch => {
      const store = (snapshot: DatabaseSnapshot, album: CommunityAlbumRecord | null) => {
        const albumId = snapshot.key
        if (!albumId) return
        dispatch(
          ACTION_STORE_COMMUNITY_ALBUM({
            album: album && {...album, albumId, communityId},
            albumId,
            communityId,
          }),
        )
      }
      const update = (snapshot: DatabaseSnapshot) => store(snapshot, snapshot.val() ?? {})
      attachListener(
        Listeners,
        'PHOTOS_COMMUNITY_ALBUMS',
        communityId,
        () => FirebaseDatabase().ref(databasePath`/communityPhotoAlbums/${communityId}`),
        {
          child_added: update,
          child_changed: update,
          child_removed: snapshot => store(snapshot, null),
        },
      )
    },

  attachCommunityPhotosListener:
    (communityId: string): AppThunk<Promise<void>, PhotosRootState> =>
    (dispatch, getState) =>
      loadAndSubscribe<MediaRecord>('PHOTOS_COMMUNITY_PHOTOS', communityId, {
        list: () => FirebaseDatabase().ref(databasePath`/communityPhotos/${communityId}`),
        onAdded: (photoId, photo) =>
          dispatch(ACTION_STORE_COMMUNITY_PHOTO({communityId, photo, photoId})),
        onLoaded: media => dispatch(ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS({communityId, media})),
        orderedBy: 'creationTimestamp',
        start: () => LastPhotoTimestampForCommunitySelector(getState(), communityId),
      }),

  /** In some chats, members can read only photos that were sent after they joined, at `historyStart`. */
  attachPrivateChatPhotoListener:
    (threadId: string, historyStart: number): AppThunk<Promise<void>, PhotosRootState> =>
    (dispatch, getState) =>
      loadAndSubscribe<MediaRecord>('PRIVATE_CHAT_PHOTOS', threadId, {
        list: () => FirebaseDatabase().ref(databasePath`/chatPhotos/${threadId}`),
        onAdded: (photoId, photo) =>
          dispatch(ACTION_STORE_PRIVATE_CHAT_PHOTO({photo, photoId, threadId})),
        onLoaded: media => {
          if (!Object.keys(media).length) return
          dispatch(ACTION_STORE_MULTIPLE_PRIVATE_CHAT_PHOTOS({media, threadId}))
        },
        orderedBy: 'creationTimestamp',
        start: () =>
          Math.max(LastPhotoTimestampForPrivateChatSelector(getState(), threadId), historyStart),
      }),

  detachPrivateChatPhotoListener: (threadId: string) => {
    ThreadListeners.PRIVATE_CHAT_PHOTOS[threadId]?.off?.()
    delete ThreadListeners.PRIVATE_CHAT_PHOTOS[threadId]
  },

  /**
   * Loads photos that an album lists but the device lacks. The listener misses photos that are written late,
   * with an older time than the latest one.
   */
  loadPhotos:
    (communityId: string, photoIds: readonly string[]): AppThunk<Promise<void>> =>
    async dispatch => {
      const read = async (photoId: string) => {
        const path = databasePath`/communityPhotos/${communityId}/${photoId}`
        const photo = (await FirebaseDatabase().ref(path).once('value')).val<MediaRecord>()
        return photo ? [[photoId, photo] as const] : []
      }
      const found = await Promise.all(photoIds.map(photoId => read(photoId).catch(() => [])))
      const media: Photos = Object.fromEntries(found.flat())
      dispatch(ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS({communityId, media}))
    },

  removePhotosFromAlbum:
    (communityId: string, albumId: string, photoIds: readonly string[]): AppThunk<Promise<void>> =>
    async dispatch => {
      if (!photoIds.length) return
      await changeAlbum(communityId, albumId, photoIds, null)
      dispatch(ACTION_REMOVE_ALBUM_PHOTOS({albumId, communityId, photoIds}))
    },
}
