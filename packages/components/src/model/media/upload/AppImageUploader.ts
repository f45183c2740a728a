import {
  type ImagePickerAsset,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {randomUuid} from '@/model/device/randomUuid'
import {withSystemWindow} from '@/model/device/systemWindows'
import {GetExtensionForMimeType, MimeTypeForExtension} from '../mimeTypes'
import type {ImageUploader, PickedImage} from './ImageUploaderContext'
import {UploadImageWithContentType} from './UploadImageWithContentType'

const toPickedImage = ({height, mimeType, uri, width}: ImagePickerAsset): PickedImage => ({
  contentType: mimeType ?? MimeTypeForExtension(uri),
  height,
  localUri: uri,
  photoId: randomUuid(),
  width,
})

/** The image uploader for code outside of React components. */
export const AppImageUploader: ImageUploader = {
  onChooseImage: async (useCamera, {cropShape} = {}) => {
    if (useCamera && !(await requestCameraPermissionsAsync()).granted) return null
    const launch = useCamera ? launchCameraAsync : launchImageLibraryAsync
    const {assets} = await withSystemWindow(() =>
      launch({
        allowsEditing: cropShape !== 'none',
        ...(cropShape === 'circle' && {aspect: [1, 1]}),
        mediaTypes: ['images'],
        quality: 0.9,
        shape: cropShape === 'circle' ? 'oval' : 'rectangle',
      }),
    )
    return assets?.[0] ? toPickedImage(assets[0]) : null
  },

  onChooseMultiple: async () => {
    try {
      const {assets} = await withSystemWindow(() =>
        launchImageLibraryAsync({
          allowsMultipleSelection: true,
          mediaTypes: ['images'],
          quality: 0.9,
          selectionLimit: 10,
        }),
      )
      return (assets ?? []).slice(0, 10).map(toPickedImage)
    } catch {
      return []
    }
  },

  uploadImage: (storagePath, picked, options) => {
    const {contentType, height, localUri, photoId, width} = picked
    return UploadImageWithContentType({
      contentType,
      fileName: photoId + GetExtensionForMimeType(contentType),
      height,
      localUri,
      logger: AppLoggingService,
      mediaId: photoId,
      storagePath,
      storageProvider: options?.storageProvider,
      width,
    })
  },
}
