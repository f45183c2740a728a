import {Directory, File, Paths} from 'expo-file-system'
import {ImageManipulator, SaveFormat} from 'expo-image-manipulator'
import type {ImagePickerAsset} from 'expo-image-picker'
import {Platform} from 'react-native'
import {hasSystemWindow} from '@/model/device/systemWindows'
import {captureFirstFrame} from '@/model/media/video/captureFirstFrame'
import {storage} from '@/model/store/storage/storage'

const storageKey = 'askerOfCamera'
/** After this many ms, the photo is discarded. */
const maxAge = 600_000

type StoredRequest = {asker: string; time: number}

/**
 * Android may kill the app while the camera is open. The captured file then remains in
 * expo-image-picker's cache folder, and the app finds it there after a restart. (A selection in the
 * photo library is lost.)
 */
export const storeCameraRequest = (recoveryKey: string): void => {
  if (Platform.OS !== 'android') return
  storage.set(
    storageKey,
    JSON.stringify({asker: recoveryKey, time: Date.now()} satisfies StoredRequest),
  )
}

export const clearCameraRequest = (): void => storage.remove(storageKey)

/** Skips empty files: expo-image-picker creates the file before anything is captured. */
const findCapturedFile = (since: number) =>
  new Directory(Paths.cache, 'ImagePicker')
    .list()
    .filter(entry => entry instanceof File)
    .map(file => ({file, ...file.info()}))
    .filter(({modificationTime = 0, size}) => size && modificationTime >= since)
    .toSorted((a, b) => (b.modificationTime ?? 0) - (a.modificationTime ?? 0))[0]?.file

/** Applies the EXIF orientation and the picker's compression. */
const readPhoto = async (uri: string): Promise<ImagePickerAsset> => {
  const image = await ImageManipulator.manipulate(uri).renderAsync()
  const photo = await image.saveAsync({compress: 0.9, format: SaveFormat.JPEG})
  return {...photo, mimeType: 'image/jpeg', type: 'image'}
}

const readVideo = async (uri: string): Promise<ImagePickerAsset> => {
  // Only the frame's width and height are used.
  const {height, width} = await captureFirstFrame(uri, 600)
  return {height, mimeType: 'video/mp4', type: 'video', uri, width}
}

/** Returns the photo or video that was captured for this request before Android killed the app. */
export const recoverCameraCapture = async (
  recoveryKey: string,
): Promise<ImagePickerAsset | undefined> => {
  if (hasSystemWindow()) return undefined
  const request = JSON.parse(storage.getString(storageKey) ?? 'null') as StoredRequest | null
  if (request?.asker !== recoveryKey) return undefined
  clearCameraRequest()
  if (Date.now() - request.time > maxAge) return undefined
  const file = findCapturedFile(request.time)
  if (!file) return undefined
  return file.extension === '.mp4' ? readVideo(file.uri) : readPhoto(file.uri)
}
