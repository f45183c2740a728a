import {Directory, File, Paths} from 'expo-file-system'
import {ImageManipulator, SaveFormat} from 'expo-image-manipulator'
import type {ImagePickerAsset} from 'expo-image-picker'
import {Platform} from 'react-native'
import {hasSystemWindow} from '@/model/device/systemWindows'
import {captureFirstFrame} from '@/model/media/video/captureFirstFrame'
import {storage} from '@/model/store/storage/storage'

const key = 'askerOfCamera'
/** Milliseconds after which nobody waits for their photo any more. */
const patience = 600_000

type Note = {asker: string; time: number}

/**
 * Android may end the app behind the camera. What was taken then lies in the file that the picker made
 * for it, and that it would have deleted. (What somebody has chosen in the library is lost.)
 */
export const noteAsker = (asker: string): void => {
  if (Platform.OS !== 'android') return
  storage.set(key, JSON.stringify({asker, time: Date.now()} satisfies Note))
}

export const forgetAsker = (): void => storage.remove(key)

/** The camera's file is empty where nothing was taken. */
const findPhoto = (since: number) =>
  new Directory(Paths.cache, 'ImagePicker')
    .list()
    .filter(entry => entry instanceof File)
    .map(file => ({file, ...file.info()}))
    .filter(({modificationTime = 0, size}) => size && modificationTime >= since)
    .toSorted((a, b) => (b.modificationTime ?? 0) - (a.modificationTime ?? 0))[0]?.file

/** Upright, and no larger than the picker would have handed it over. */
const readPhoto = async (uri: string): Promise<ImagePickerAsset> => {
  const image = await ImageManipulator.manipulate(uri).renderAsync()
  const photo = await image.saveAsync({compress: 0.9, format: SaveFormat.JPEG})
  return {...photo, mimeType: 'image/jpeg', type: 'image'}
}

const readVideo = async (uri: string): Promise<ImagePickerAsset> => {
  // Its shape is what counts.
  const {height, width} = await captureFirstFrame(uri, 600)
  return {height, mimeType: 'video/mp4', type: 'video', uri, width}
}

/** What the camera took for this place while the app had ended behind it. */
export const takeLatePhoto = async (asker: string): Promise<ImagePickerAsset | undefined> => {
  if (hasSystemWindow()) return undefined
  const note = JSON.parse(storage.getString(key) ?? 'null') as Note | null
  if (note?.asker !== asker) return undefined
  forgetAsker()
  if (Date.now() - note.time > patience) return undefined
  const file = findPhoto(note.time)
  if (!file) return undefined
  return file.extension === '.mp4' ? readVideo(file.uri) : readPhoto(file.uri)
}
