import {getPendingResultAsync, type ImagePickerAsset} from 'expo-image-picker'
import {Platform} from 'react-native'
import {hasSystemWindow} from '@/model/device/systemWindows'
import {storage} from '@/model/store/storage/storage'

const key = 'askerOfPhotos'

/** Android may end the app behind the camera, and keeps what was taken for the next start. */
export const noteAsker = (asker: string): void => {
  if (Platform.OS === 'android') storage.set(key, asker)
}

export const forgetAsker = (): void => storage.remove(key)

/** What the last start of the app has asked for here and never got. */
export const takeLatePhotos = async (asker: string): Promise<ImagePickerAsset[]> => {
  if (hasSystemWindow() || storage.getString(key) !== asker) return []
  forgetAsker()
  const result = await getPendingResultAsync()
  return (result && 'assets' in result && result.assets) || []
}
