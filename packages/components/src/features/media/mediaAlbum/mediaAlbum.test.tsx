import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CleanUpAllSharedListeners} from '@/model/data/database/Listeners'
import type {
  MediaAlbumEntriesRequest,
  MediaAlbumEntry,
  MediaAlbumResponse,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import {resolveMediaAlbumQueryKey} from '@/model/media/mediaAlbum/useMediaAlbumQuery'
import {SendState} from '@/model/store/sendState'
import {UiReducer} from '@/model/store/uiSlice'
import {
  useAddMediaAlbumEntriesMutation,
  useRemoveMediaAlbumEntryMutation,
} from './mediaAlbumMutations'
import {useMutatePendingMediaAlbumUpload} from './pendingMediaUploads'
import {useMediaAlbumGridItems} from './useMediaAlbumGridItems'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: jest.fn(),
}))

const client = createQueryClient()
client.setDefaultOptions({mutations: {retryDelay: 0}})
afterEach(() => {
  clearQueryCache(client)
  CleanUpAllSharedListeners()
})

const entry = (photoId: string, order: number): MediaAlbumEntry => ({
  addedAt: order,
  media: {photoId},
  order,
  uploadSource: 'MediaAlbum',
})
const album = (limit?: number) =>
  client.getQueryData<MediaAlbumResponse>(resolveMediaAlbumQueryKey({albumId: 'run', limit}))
const cachedAlbum = (limit?: number) => [
  album(limit)
    ?.entries.map(({media}) => media.photoId)
    .join(),
  album(limit)?.totalEntryCount,
]

const uploaded = {
  contentType: 'video/mp4',
  creationTimestamp: 9,
  downloadUrl: 'https://files.example/new.mp4',
  height: 3,
  mediaId: 'new',
  storageBucket: 'b',
  storagePath: 'mediaAlbum/run/new.mp4',
  storageProvider: 'firebase',
  success: true,
  width: 4,
} as const
const request: MediaAlbumEntriesRequest = {
  albumId: 'run',
  albumName: 'Run',
  entityId: 'run',
  entityType: 'Event',
  media: [uploaded],
  type: 'mediaAlbumEntries',
  uploadSource: 'MediaAlbum',
}

const open = async () => {
  for (const limit of [undefined, 2]) {
    const entries = [entry('b', 2), entry('a', 1)]
    const key = resolveMediaAlbumQueryKey({albumId: 'run', limit})
    client.setQueryData(key, {album: {id: 'run'}, entries, totalEntryCount: 5})
  }
  const store = configureStore({
    reducer: {auth: () => ({activeUserId: 'me'}), ui: UiReducer},
  })
  const wrapper = ({children}: {children: ReactNode}) => (
    <QueryClientProvider client={client}>
      <Provider store={store}>{children}</Provider>
    </QueryClientProvider>
  )
  const useAlbum = () => ({
    add: useAddMediaAlbumEntriesMutation(),
    grid: useMediaAlbumGridItems({albumId: 'run', entries: album()?.entries}),
    pending: useMutatePendingMediaAlbumUpload(),
    remove: useRemoveMediaAlbumEntryMutation(),
  })
  const {result, rerender} = await renderHook(useAlbum, {wrapper})
  const addPending = (photoId: string, creationTimestamp: number) =>
    act(() =>
      result.current.pending.addPendingMediaUpload('run', {
        creationTimestamp,
        uploadMetadata: {
          contentType: 'image/png',
          height: 1,
          localUri: 'file:///a.png',
          photoId,
          width: 1,
        },
        uploadSource: 'MediaAlbum',
      }),
    )
  const grid = async () => {
    await rerender(undefined)
    return result.current.grid.orderedEntries.map(({media}) => media.photoId).join()
  }
  return {addPending, grid, result, store}
}

const mockCallable = jest.mocked(FirebaseFunctionsCallable)

it('adds a new entry to the album and to its preview, which keeps its length', async () => {
  mockCallable.mockReturnValue(new Promise(() => undefined))
  const {result} = await open()
  await act(async () => result.current.add.mutate(request))
  expect(cachedAlbum()).toEqual(['new,b,a', 6])
  expect(cachedAlbum(2)).toEqual(['new,b', 6])
})

it('an album that is opened during an upload goes on loading, and again if it lacks the photo', async () => {
  let finishAdding = (_response: {data: null}) => {}
  mockCallable.mockReturnValue(new Promise(resolve => (finishAdding = resolve)))
  const {result} = await open()
  clearQueryCache(client)
  const queryKey = resolveMediaAlbumQueryKey({albumId: 'run'})
  const listing = {album: {id: 'run'}, entries: [entry('a', 1)], totalEntryCount: 1}
  let respond = (_album: MediaAlbumResponse) => {}
  const loading = client.fetchQuery({
    queryFn: () => new Promise<MediaAlbumResponse>(resolve => (respond = resolve)),
    queryKey,
  })
  await act(async () => result.current.add.mutate(request))
  respond(listing)
  await expect(loading).resolves.toEqual(listing)
  await act(async () => finishAdding({data: null}))
  expect(client.getQueryState(queryKey)?.isInvalidated).toBe(true)
})

it('marks an upload as failed if the back end rejects the entry', async () => {
  mockCallable.mockRejectedValue(new Error('No connection'))
  const {addPending, grid, result, store} = await open()
  await addPending('new', 9)
  await act(() => result.current.add.mutateAsync(request).catch(() => {}))
  expect(store.getState().ui.pendingUploadState).toEqual({new: SendState.ERROR})
  expect(await grid()).toBe('new,b,a')
})

const lostResponse = Object.assign(new Error('No answer'), {code: 'unavailable'})

it('counts an upload as successful if the album lists it, although every response was lost', async () => {
  const listing = {album: {id: 'run'}, entries: [entry('new', 9)], totalEntryCount: 1}
  mockCallable.mockImplementation(async ({name}) => {
    if (name === 'api-create') throw lostResponse
    return {data: listing}
  })
  const {addPending, grid, result, store} = await open()
  await addPending('new', 9)
  await act(() => result.current.add.mutateAsync(request))
  expect(store.getState().ui.pendingUploadState).toEqual({})
  expect(await grid()).toBe('new,b,a')
})

it.each([
  ['', true],
  [', also after a restart', false],
])('clears a failed upload when the album lists it later%s', async (_, isPending) => {
  mockCallable.mockRejectedValue(lostResponse)
  const {addPending, grid, result, store} = await open()
  if (isPending) await addPending('new', 9)
  await act(() => result.current.add.mutateAsync(request).catch(() => {}))
  const state = () => store.getState().ui.pendingUploadState
  expect(state()).toEqual({new: SendState.ERROR})
  client.setQueryData<MediaAlbumResponse>(resolveMediaAlbumQueryKey({albumId: 'run'}), {
    album: {id: 'run'},
    entries: [entry('new', 9)],
    totalEntryCount: 1,
  })
  expect(await grid()).toBe('new')
  expect(state()).toEqual({new: SendState.SUCCESS})
})

it('keeps an entry until the back end has removed it', async () => {
  let respond = (_outcome: 'refuse' | 'remove') => {}
  mockCallable.mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        respond = outcome =>
          outcome === 'remove' ? resolve({data: null}) : reject(new Error('No'))
      }),
  )
  const {result} = await open()
  const removal = {albumId: 'run', mediaIds: ['b'], type: 'mediaAlbumEntries'} as const
  for (const [outcome, left] of [
    ['refuse', ['b,a', 5]],
    ['remove', ['a', 4]],
  ] as const) {
    await act(async () => result.current.remove.mutate({...removal, mediaIds: ['b']}))
    expect(cachedAlbum()).toEqual(['b,a', 5])
    await act(async () => respond(outcome))
    expect(cachedAlbum()).toEqual(left)
  }
})

it('shows pending uploads once, in order, and clears them at sign-out', async () => {
  const {addPending, grid} = await open()
  await addPending('between', 1.5)
  await addPending('a', 1)
  expect(await grid()).toBe('b,between,a')
  await act(async () => CleanUpAllSharedListeners())
  expect(await grid()).toBe('b,a')
})
