import {createContext, useContext} from 'react'
import type {AppThunk} from '@/model/store/thunk'
import type {UploadResult} from './uploadRecords'

/** An image that the user has picked. `photoId` becomes its media id. */
export type PickedImage = {
  contentType: string
  height: number
  localUri: string
  photoId: string
  width: number
}

type PickerCropOptions = {cropShape?: 'circle' | 'freestyle' | 'none' | 'rect'}

export type ImageUploader = {
  /** Null if the user cancels. */
  onChooseImage: (useCamera: boolean, options?: PickerCropOptions) => Promise<PickedImage | null>
  onChooseMultiple: () => Promise<PickedImage[]>
  uploadImage: (
    storagePath: string,
    picked: PickedImage,
    options?: {storageProvider?: string},
  ) => AppThunk<Promise<UploadResult>>
}

const notImplemented = (operation: string) => async () => {
  throw new Error(`ImageUploader.${operation} not implemented`)
}

export const ImageUploaderContext = createContext<ImageUploader>({
  onChooseImage: async () => null,
  onChooseMultiple: notImplemented('onChooseMultiple'),
  uploadImage: () => notImplemented('uploadImage'),
})

export const useImageUploader = () => useContext(ImageUploaderContext)
