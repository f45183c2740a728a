import {Asset, requestPermissionsAsync} from 'expo-media-library'

/** Saves a cached file in the phone's photo library. */
export const savePhoto = async (address: string, _extension: string): Promise<void> => {
  // Requests write-only access. If the user denies it, `create` rejects.
  await requestPermissionsAsync(true, [])
  await Asset.create(address)
}
