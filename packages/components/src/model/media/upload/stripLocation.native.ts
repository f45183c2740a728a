import {File, FileMode, Paths} from 'expo-file-system'
import {randomUuid} from '@/model/device/randomUuid'
import {removeLocationMetadata} from './removeLocationMetadata'

/** The address of the same photo or video without the place where it was taken. */
export const stripLocation = async (address: string, contentType: string): Promise<string> => {
  // Made here, from what the screen shows.
  if (address.startsWith('data:')) return address
  const original = new File(address)
  // What the pickers hand over are copies already; anything else is somebody's own file.
  const isCopy = address.startsWith(Paths.cache.uri)
  const file = isCopy ? original : new File(Paths.cache, randomUuid() + original.extension)
  if (!isCopy) await original.copy(file)
  const handle = file.open(FileMode.ReadWrite)
  try {
    const source = {
      read: (at: number, length: number) => {
        handle.offset = at
        return handle.readBytes(length)
      },
      size: handle.size ?? 0,
      write: (at: number, bytes: Uint8Array) => {
        handle.offset = at
        return handle.writeBytes(bytes)
      },
    }
    await removeLocationMetadata(source, contentType.startsWith('video/'))
  } finally {
    handle.close()
  }
  return isCopy ? address : file.uri
}
