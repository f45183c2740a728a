import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {launchImageLibraryAsync} from 'expo-image-picker'
import {Provider} from 'react-redux'
import {UploadImageWithContentType} from '@/model/media/upload/UploadImageWithContentType'
import type {UploadResult} from '@/model/media/upload/uploadRecords'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {EditableImageState} from './EditableImageState'
import {shrinkPicture} from './shrinkPicture'
import {useChangePicture} from './useChangePicture'

jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: jest.fn(),
  UIImagePickerPreferredAssetRepresentationMode: {},
}))
jest.mock('@/model/media/upload/UploadImageWithContentType', () => ({
  UploadImageWithContentType: jest.fn(),
}))
jest.mock('./shrinkPicture', () => ({shrinkPicture: jest.fn(async picture => picture)}))

const {IDLE, UPLOAD_ERROR, UPLOADING} = EditableImageState
const asset = {height: 3, mimeType: 'image/gif', type: 'image' as const, uri: 'blob:a', width: 4}

const open = async () => {
  const uploads: ((result: UploadResult) => void)[] = []
  jest
    .mocked(UploadImageWithContentType)
    .mockReturnValue(() => new Promise(resolve => uploads.push(resolve)))
  jest.mocked(launchImageLibraryAsync).mockResolvedValue({assets: [asset], canceled: false})
  const setState = jest.fn()
  const onUploadStart = jest.fn()
  const completed: unknown[] = []
  const useSlot = () =>
    useChangePicture({
      aspectRatio: 1,
      longestSide: 1000,
      onUploadComplete: (_, result) => completed.push(result),
      onUploadStart,
      setState,
      slot: '',
      storagePath: 'avatars',
    })
  const {result} = await renderHook(useSlot, {
    wrapper: ({children}) => (
      <Provider store={configureStore({reducer: () => ({auth: {}})})}>
        <SnackbarDispatchContext value={jest.fn()}>{children}</SnackbarDispatchContext>
      </Provider>
    ),
  })
  const pick = () => act(async () => void result.current.pick('library'))
  const finish = (upload: number, outcome: object) =>
    act(async () => uploads[upload]?.(outcome as UploadResult))
  return {completed, finish, onUploadStart, pick, states: () => setState.mock.calls.flat()}
}

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('keeps the spinner for 2 s after the upload, until the form shows the new picture', async () => {
  const {completed, finish, pick, states} = await open()
  await pick()
  await finish(0, {success: true})
  expect([completed.length, states()]).toEqual([1, [UPLOADING]])
  await act(() => jest.advanceTimersByTimeAsync(2000))
  expect(states()).toEqual([UPLOADING, IDLE])
})

it('ignores an older upload that finishes after a newer one', async () => {
  const {completed, finish, pick, states} = await open()
  await pick()
  await pick()
  await finish(1, {mediaId: 'later', success: true})
  await finish(0, {success: false})
  expect(completed).toEqual([{mediaId: 'later', success: true}])
  expect(states()).toEqual([UPLOADING, UPLOADING])
})

it('shows a failed upload, and clears the error when the picker is canceled', async () => {
  const {finish, pick, states} = await open()
  await pick()
  await finish(0, {success: false})
  jest.mocked(launchImageLibraryAsync).mockResolvedValue({assets: null, canceled: true})
  await pick()
  expect(states()).toEqual([UPLOADING, UPLOAD_ERROR, IDLE])
})

it('tells the form of the upload while a large photo is still being scaled down', async () => {
  jest.mocked(shrinkPicture).mockReturnValueOnce(new Promise(() => {}))
  const {onUploadStart, pick} = await open()
  await pick()
  expect(onUploadStart).toHaveBeenCalledTimes(1)
})
