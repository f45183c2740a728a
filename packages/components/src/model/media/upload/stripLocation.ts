import {removeLocationMetadata} from './removeLocationMetadata'

/** Returns the URI of a photo or video without the metadata about where it was taken. */
export const stripLocation = async (address: string, contentType: string): Promise<string> => {
  const file = await (await fetch(address)).blob()
  let parts: Blob = file
  const source = {
    // Includes earlier changes, because the parts with metadata can overlap.
    read: async (at: number, length: number) =>
      new Uint8Array(await parts.slice(at, at + length).arrayBuffer()),
    size: file.size,
    write: async (at: number, bytes: Uint8Array) => {
      const rest = parts.slice(at + bytes.length)
      parts = new Blob([parts.slice(0, at), Uint8Array.from(bytes), rest], {type: file.type})
    },
  }
  const isChanged = await removeLocationMetadata(
    source,
    (contentType || file.type).startsWith('video/'),
  )
  return isChanged ? URL.createObjectURL(parts) : address
}
