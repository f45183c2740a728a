import {act, renderHook} from '@testing-library/react-native'
import {
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker'
import {type SnackbarAction, SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {useImagePicker} from './useImagePicker'

jest.mock('expo-image-picker', () => ({
  launchCameraAsync: jest.fn(),
  launchImageLibraryAsync: jest.fn(),
  requestCameraPermissionsAsync: jest.fn(async () => ({granted: true})),
  UIImagePickerPreferredAssetRepresentationMode: {},
  VideoExportPreset: {},
}))

const photo = {height: 3, type: 'image' as const, uri: 'blob:a', width: 4}
const broken = {...photo, height: 0, width: 0}
const longVideo = {...photo, fileSize: 2e9, type: 'video' as const}

const renderPicker = async () => {
  let text: string | undefined
  const show = (action: SnackbarAction) => {
    text = action.type === 'show' ? (action.payload.header ?? action.payload.text) : undefined
  }
  const {result} = await renderHook(() => useImagePicker({context: 'test', multiple: true}), {
    wrapper: ({children}) => (
      <SnackbarDispatchContext value={show}>{children}</SnackbarDispatchContext>
    ),
  })
  return {findText: () => text, picker: result.current}
}

it.each([
  ['the maximum number of photos', Array(9).fill(photo), 9, undefined],
  [
    'too many photos',
    Array(11).fill(photo),
    9,
    'You can add 9 at a time. The others were left out.',
  ],
  ['a broken photo', [photo, broken], 1, '1 photo can’t be opened and was left out.'],
  ['a long video in 4K', [photo, longVideo], 1, '1 file is larger than 1 GB and was left out.'],
])(
  'after picking %s, returns the valid ones and reports the skipped ones',
  async (_, assets, count, text) => {
    jest.mocked(launchImageLibraryAsync).mockResolvedValue({assets, canceled: false})
    const {findText, picker} = await renderPicker()
    expect(await act(() => picker.launchImagePicker())).toHaveLength(count)
    expect(findText()).toBe(text)
  },
)

it('reports a recording that is too large to upload', async () => {
  jest.mocked(launchCameraAsync).mockResolvedValue({assets: [longVideo], canceled: false})
  const {findText, picker} = await renderPicker()
  expect(await act(() => picker.launchCamera())).toEqual([])
  expect(findText()).toBe('1 file is larger than 1 GB and was left out.')
})

it('no longer says that access to the camera is missing once the user has allowed it', async () => {
  const {findText, picker} = await renderPicker()
  jest.mocked(requestCameraPermissionsAsync).mockResolvedValueOnce({granted: false} as never)
  await act(() => picker.launchCamera())
  expect(findText()).toBe("Zorvi can't access your camera")
  jest.mocked(launchCameraAsync).mockResolvedValue({assets: [photo], canceled: false})
  expect(await act(() => picker.launchCamera())).toEqual([photo])
  expect(findText()).toBeUndefined()
})
