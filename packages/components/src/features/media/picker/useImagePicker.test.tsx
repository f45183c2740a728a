import {act, renderHook} from '@testing-library/react-native'
import {launchImageLibraryAsync} from 'expo-image-picker'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {useImagePicker} from './useImagePicker'

jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: jest.fn(),
  UIImagePickerPreferredAssetRepresentationMode: {},
}))

const photo = {height: 3, type: 'image' as const, uri: 'blob:a', width: 4}
const broken = {...photo, height: 0, width: 0}

it.each([
  ['the maximum number of photos', Array(9).fill(photo), 9, undefined],
  [
    'too many photos',
    Array(11).fill(photo),
    9,
    'You can add 9 at a time. The others were left out.',
  ],
  ['a broken photo', [photo, broken], 1, '1 photo can’t be opened and was left out.'],
])(
  'after picking %s, returns the valid ones and reports the skipped ones',
  async (_, assets, count, text) => {
    jest.mocked(launchImageLibraryAsync).mockResolvedValue({assets, canceled: false})
    const show = jest.fn()
    const {result} = await renderHook(() => useImagePicker({context: 'test', multiple: true}), {
      wrapper: ({children}) => (
        <SnackbarDispatchContext value={show}>{children}</SnackbarDispatchContext>
      ),
    })
    const picked = await act(() => result.current.launchImagePicker())
    expect(picked).toHaveLength(count)
    expect(show.mock.calls[0]?.[0].payload.text).toBe(text)
  },
)
