import {ImageManipulator, SaveFormat} from 'expo-image-manipulator'
import type {PickedAsset} from '../picker/useImagePicker'

/**
 * Scales down a picture of a profile, group or event. Without an image CDN, lists load the stored file. Returns
 * pictures that can't be decoded unchanged.
 */
export const shrinkPicture = async (
  picture: PickedAsset,
  longestSide: number,
): Promise<PickedAsset> => {
  const {height, mimeType = '', uri, width} = picture
  // Scaling would remove a GIF's animation.
  if (mimeType === 'image/gif' || Math.max(height, width) <= longestSide) return picture
  const format = /png|webp/.test(mimeType) ? SaveFormat.PNG : SaveFormat.JPEG
  try {
    const size = {maxHeight: longestSide, maxWidth: longestSide}
    const image = await ImageManipulator.manipulate(uri, size).renderAsync()
    const smaller = await image.saveAsync({compress: 0.85, format})
    return {...picture, ...smaller, mimeType: `image/${format}`}
  } catch {
    return picture
  }
}
