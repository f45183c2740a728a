import {GroupLost, UserLeftCommunity} from '@/model/groups/groupsActions'
import {AppColdStart} from '@/model/store/appActions'
import {
  ACTION_ADD_ALBUM_PHOTOS,
  ACTION_REMOVE_ALBUM_PHOTOS,
  ACTION_STORE_COMMUNITY_ALBUM,
  ACTION_STORE_COMMUNITY_PHOTO,
  ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS,
  ACTION_STORE_PRIVATE_CHAT_PHOTO,
} from './photosActions'
import {
  AllCommunityAlbumsSelector,
  LastPhotoTimestampForCommunitySelector,
  LastPhotoTimestampForPrivateChatSelector,
} from './photosSelectors'
import {PhotosReducer, type PhotosState} from './photosSlice'

type Action = Parameters<typeof PhotosReducer>[1]

const reduce = (...actions: Action[]) =>
  actions.reduce<PhotosState>(PhotosReducer, PhotosReducer(undefined, {type: 'first'}))

const storePhoto = (photoId: string, creationTimestamp?: number) =>
  ACTION_STORE_COMMUNITY_PHOTO({communityId: 'g1', photo: {creationTimestamp}, photoId})
const storeAlbum = (photos: Record<string, number>) =>
  ACTION_STORE_COMMUNITY_ALBUM({album: {photos}, albumId: 'a1', communityId: 'g1'})
const inAlbum = (...photoIds: string[]) => ({albumId: 'a1', communityId: 'g1', photoIds})
const albumPhotos = (photos: PhotosState) => AllCommunityAlbumsSelector({photos}).g1?.a1?.photos

it('the next load starts at the newest photo, in whatever order the photos arrived', () => {
  const media = {p2: {creationTimestamp: 1500}, p3: {creationTimestamp: 1200}}
  const photos = reduce(
    storePhoto('p1', 1000),
    ACTION_STORE_MULTIPLE_COMMUNITY_PHOTOS({communityId: 'g1', media}),
    storePhoto('uploading'),
    storePhoto('p4', 900),
  )
  expect(LastPhotoTimestampForCommunitySelector({photos}, 'g1')).toBe(1500)
  expect(Object.keys(photos.FIELD_COMMUNITY_PHOTOS.g1 ?? {})).toHaveLength(5)
})

it('an album keeps the times of its photos, and stays the same object if nothing has changed', () => {
  const first = reduce(storeAlbum({p1: 5}), ACTION_ADD_ALBUM_PHOTOS(inAlbum('p1', 'p2')))
  expect(albumPhotos(first)).toEqual({p1: 5, p2: expect.any(Number)})
  expect(albumPhotos(reduce(ACTION_ADD_ALBUM_PHOTOS(inAlbum('p1'))))).toHaveProperty('p1')

  const {p2 = 0} = albumPhotos(first) ?? {}
  expect(PhotosReducer(first, storeAlbum({p1: 5, p2}))).toBe(first)
  const removed = PhotosReducer(first, ACTION_REMOVE_ALBUM_PHOTOS(inAlbum('p2', 'unknown')))
  expect(albumPhotos(removed)).toEqual({p1: 5})
})

it('an album keeps its order during uploads, and drops unfinished ones at the next start', () => {
  const upload = (photoId: string) =>
    ACTION_STORE_COMMUNITY_PHOTO({
      communityId: 'g1',
      photo: {imageHighRes: {url: `blob:${photoId}`}},
      photoId,
    })
  const newestFirst = (photos: PhotosState) =>
    Object.entries(albumPhotos(photos) ?? {})
      .sort(([, one], [, other]) => other - one)
      .map(([photoId]) => photoId)
  const later = Date.now() + 60_000
  const uploading = reduce(
    storeAlbum({old: 5}),
    upload('p1'),
    ACTION_ADD_ALBUM_PHOTOS(inAlbum('p1')),
    upload('p2'),
    ACTION_ADD_ALBUM_PHOTOS(inAlbum('p2')),
  )
  const withFirst = PhotosReducer(uploading, storeAlbum({old: 5, p1: later}))
  const withBoth = PhotosReducer(withFirst, storeAlbum({old: 5, p1: later, p2: later + 1}))
  for (const photos of [uploading, withFirst, withBoth]) {
    expect(newestFirst(photos)).toEqual(['p2', 'p1', 'old'])
  }
  expect(newestFirst(PhotosReducer(uploading, AppColdStart()))).toEqual(['old'])
})

it.each([
  [
    'leaving a group',
    UserLeftCommunity({communityId: 'g1', promptForFeedback: false, userId: 'u1'}),
  ],
  ['being removed from a group', GroupLost({communityId: 'g1'})],
])('%s removes the group’s photos, but not those of chats', (_, action) => {
  const photos = reduce(
    storePhoto('p1', 1000),
    storeAlbum({p1: 5}),
    ACTION_STORE_PRIVATE_CHAT_PHOTO({photo: {creationTimestamp: 7}, photoId: 'c1', threadId: 't1'}),
    action,
  )
  expect(albumPhotos(photos)).toBeUndefined()
  expect(LastPhotoTimestampForCommunitySelector({photos}, 'g1')).toBe(0)
  expect(LastPhotoTimestampForPrivateChatSelector({photos}, 't1')).toBe(7)
})
