const read = async (address: string): Promise<string> => {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`The download failed with ${response.status}`)
  return URL.createObjectURL(await response.blob())
}

/** In browsers, files are kept in memory as blobs. They have a type, so they need no extension. */
export const downloadToCache = (address: string, _extension: string): Promise<string> =>
  read(address)

export const writeToCache = (dataUrl: string, _extension: string): Promise<string> => read(dataUrl)

export const deleteFromCache = async (address: string): Promise<void> =>
  URL.revokeObjectURL(address)
