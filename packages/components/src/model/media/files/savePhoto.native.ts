import {Asset, requestPermissionsAsync} from 'expo-media-library'

/** Puts a file of the app's cache into the phone's photo library. */
export const savePhoto = async (address: string, _extension: string): Promise<void> => {
  // Only to add: nothing here looks at the person's other photos. Without the right, adding fails.
  await requestPermissionsAsync(true, [])
  await Asset.create(address)
}
