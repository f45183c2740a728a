import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {launchImageLibraryAsync} from 'expo-image-picker'
import {Text} from 'react-native'
import {Provider} from 'react-redux'
import {UploadImageWithContentType} from '@/model/media/upload/UploadImageWithContentType'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {EditPhotoFromAlbumModal} from '../albums/EditPhotoFromAlbumModal'
import {FetchRemoteImage} from '../upload/FetchRemoteImage'
import {EditableImage, type EditableImageProps} from './EditableImage'
import {PhotoOptionsMenu} from './PhotoOptionsMenu'

jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: jest.fn(),
  UIImagePickerPreferredAssetRepresentationMode: {},
}))
jest.mock('@/model/media/upload/UploadImageWithContentType', () => ({
  UploadImageWithContentType: jest.fn(),
}))
jest.mock('../albums/EditPhotoFromAlbumModal', () => ({
  EditPhotoFromAlbumModal: jest.fn(() => null),
}))
jest.mock('../upload/FetchRemoteImage', () => ({FetchRemoteImage: jest.fn()}))
jest.mock('./PhotoOptionsMenu', () => ({PhotoOptionsMenu: jest.fn()}))

const openMenu = async (props: Partial<EditableImageProps>) => {
  const dispatch = jest.fn()
  await render(
    <Provider store={configureStore({reducer: () => ({auth: {}})})}>
      <SnackbarDispatchContext value={dispatch}>
        <EditableImage storagePath="icons" testID="slot" {...props} />
      </SnackbarDispatchContext>
    </Provider>,
  )
  await fireEvent.press(screen.getByTestId('slot'))
  return dispatch
}

it.each([
  ['below the picture', {}, 0],
  ['in a snackbar if the caller renders its own tile', {children: <Text>Logo</Text>}, 1],
  ['in a snackbar if the picture is saved at once', {isErrorInSnackbar: true}, 1],
])('shows a failed upload %s', async (_, props, snackbarCount) => {
  startTranslations()
  const asset = {height: 3, mimeType: 'image/gif', type: 'image' as const, uri: 'a', width: 4}
  jest.mocked(launchImageLibraryAsync).mockResolvedValue({assets: [asset], canceled: false})
  jest.mocked(UploadImageWithContentType).mockReturnValue(async () => ({success: false}))
  jest
    .mocked(PhotoOptionsMenu)
    .mockImplementation(({onLibrary}) => <Text onPress={() => void onLibrary()}>Upload photo</Text>)
  const dispatch = await openMenu(props)
  await fireEvent.press(screen.getByText('Upload photo'))
  await act(async () => undefined)
  expect(dispatch).toHaveBeenCalledTimes(snackbarCount)
  expect(screen.queryAllByText(/Upload failed/)).toHaveLength(1 - snackbarCount)
})

it('tells the form of a photo from the album while it is still being downloaded', async () => {
  jest.mocked(FetchRemoteImage).mockReturnValue(new Promise(() => {}))
  jest
    .mocked(PhotoOptionsMenu)
    .mockImplementation(({onAlbum}) => <Text onPress={onAlbum}>Choose from album</Text>)
  const onUploadStart = jest.fn()
  await openMenu({enableAlbumPhotos: true, onUploadStart})
  await fireEvent.press(screen.getByText('Choose from album'))
  const {onSelectedPhoto} = jest.mocked(EditPhotoFromAlbumModal).mock.lastCall![0]
  await act(async () => void onSelectedPhoto(0, {}))
  expect(onUploadStart).toHaveBeenCalledTimes(1)
})
