import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {PhotosFirebase} from '@/model/media/PhotosFirebase'
import {ACTION_REMOVE_ALBUM_PHOTOS, ACTION_STORE_COMMUNITY_ALBUM} from '@/model/media/photosActions'
import {rootReducer} from '@/model/root/rootReducer'
import {AlbumGrid} from './AlbumGrid'
import {SelectableAlbumScreen} from './SelectableAlbumScreen'

jest.mock('@react-navigation/native', () => ({
  useRoute: () => ({params: {albumId: 'all', mode: 'add', targetAlbumId: 'best'}}),
}))
jest.mock('@/ui/forms/LeaveGuard', () => ({LeaveGuard: () => null}))
jest.mock('@/model/navigation/useCloseScreen', () => ({useCloseScreen: () => jest.fn()}))
jest.mock('@/model/roles/useHasRolePermission', () => ({useHasRolePermission: () => false}))
jest.mock('./AlbumGrid', () => ({AlbumGrid: jest.fn(() => null)}))
jest.mock('./AlbumHeader', () => ({AlbumHeader: ({right}: {right: ReactNode}) => right}))
const mockPhotos = [
  {imageHighRes: {url: 'file:///uploading.jpg'}, photoId: 'uploading'},
  {creationTimestamp: 1, photoId: 'kept'},
]
jest.mock('./useAlbumPhotos', () => ({useAlbumPhotos: () => mockPhotos}))

// The button is animated.
beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const inAlbum = {albumId: 'all', communityId: 'runners'}

const open = async () => {
  const store = configureStore({reducer: rootReducer})
  const album = {...inAlbum, photos: {deleted: 1, kept: 2}}
  store.dispatch(ACTION_STORE_COMMUNITY_ALBUM({...inAlbum, album}))
  await render(
    <Provider store={store}>
      <CommunityContext value={{communityId: 'runners', communityProfile: null}}>
        <SelectableAlbumScreen />
      </CommunityContext>
    </Provider>,
  )
  return store
}
const readGrid = () => jest.mocked(AlbumGrid).mock.lastCall?.[0]

it('offers no photos that are still uploading', async () => {
  await open()
  expect(readGrid()?.photos).toEqual([mockPhotos[1]])
})

it('adds the selected photos except those that were deleted meanwhile', async () => {
  const addPhotos = jest.spyOn(PhotosFirebase, 'addPhotosToAlbum')
  addPhotos.mockReturnValue(async () => undefined)
  const {dispatch} = await open()
  for (const photoId of ['deleted', 'kept']) {
    await act(async () => readGrid()?.onPhotoSelected?.(photoId))
  }
  await act(async () => dispatch(ACTION_REMOVE_ALBUM_PHOTOS({...inAlbum, photoIds: ['deleted']})))
  await fireEvent.press(screen.getByRole('button', {name: 'Save'}))
  expect(addPhotos).toHaveBeenCalledWith('runners', 'best', ['kept'])
})
