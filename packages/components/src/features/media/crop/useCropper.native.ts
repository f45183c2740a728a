import type {ReactNode} from 'react'
import type {PickedAsset} from '../picker/useImagePicker'

type CropperProps = {aspectRatio: number; cropShape?: 'circle' | 'square'}

/** On iOS and Android, the image picker itself offers cropping. */
export const useCropper = (
  _props: CropperProps,
): {crop: (asset: PickedAsset) => Promise<PickedAsset | null>; cropper: ReactNode} => ({
  crop: async asset => asset,
  cropper: null,
})
