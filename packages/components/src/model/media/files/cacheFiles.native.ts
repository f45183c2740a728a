import {File, Paths} from 'expo-file-system'
import {randomUuid} from '@/model/device/randomUuid'

const newFile = (extension: string) => new File(Paths.cache, randomUuid() + extension)

/** Downloads a file into the app's cache and returns its URI. Rejects on HTTP errors. */
export const downloadToCache = async (address: string, extension: string): Promise<string> =>
  (await File.downloadFileAsync(address, newFile(extension))).uri

/** Writes a data URL into a file in the app's cache and returns its URI. */
export const writeToCache = async (dataUrl: string, extension: string): Promise<string> => {
  const file = newFile(extension)
  const comma = dataUrl.indexOf(',')
  const isText = dataUrl.slice(0, comma).endsWith(';utf8')
  await file.write(dataUrl.slice(comma + 1), {encoding: isText ? 'utf8' : 'base64'})
  return file.uri
}

export const deleteFromCache = async (address: string): Promise<void> => new File(address).delete()
