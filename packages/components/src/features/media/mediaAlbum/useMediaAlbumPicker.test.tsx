import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {launchImageLibraryAsync} from 'expo-image-picker'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {useMediaAlbumPicker} from './useMediaAlbumPicker'

jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: jest.fn(),
  UIImagePickerPreferredAssetRepresentationMode: {},
}))
jest.mock('./useAddPickedMediaToAlbumMutation', () => ({
  useAddPickedMediaToAlbumMutation:
    () =>
    async ({assets}: {assets: {uri: string}[]}) =>
      assets.map(({uri}) => ({status: uri === 'blob:refused' ? 'rejected' : 'fulfilled'})),
}))

const photo = {height: 3, type: 'image' as const, uri: 'blob:a', width: 4}
const broken = {...photo, height: 0, width: 0}
const store = configureStore({
  reducer: () => ({auth: {authState: 'SIGNED_IN', userId: 'maya'}}),
})

it.each([
  ['complete success', [photo, photo], '2 uploads finished.'],
  [
    'a broken photo',
    [photo, broken],
    '1 upload finished. 1 photo can’t be opened and was left out.',
  ],
  [
    'a failed upload',
    [photo, {...photo, uri: 'blob:refused'}],
    '1 upload failed. Please try again!',
  ],
])('the final snackbar after %s covers every picked photo', async (_, assets, text) => {
  jest.mocked(launchImageLibraryAsync).mockResolvedValue({assets, canceled: false})
  const show = jest.fn()
  const albumReference = {
    albumId: 'run',
    albumName: 'Run',
    entityId: 'run',
    entityType: 'Event',
  } as const
  const {result} = await renderHook(
    () => useMediaAlbumPicker({...albumReference, context: 'test', uploadSource: 'MediaAlbum'}),
    {
      wrapper: ({children}: {children: ReactNode}) => (
        <Provider store={store}>
          <SnackbarDispatchContext value={show}>{children}</SnackbarDispatchContext>
        </Provider>
      ),
    },
  )
  await act(() => result.current.pickMedia())
  expect(show.mock.calls.at(-1)?.[0].payload.text).toBe(text)
})
