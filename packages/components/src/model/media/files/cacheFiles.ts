const read = async (address: string): Promise<string> => {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`The download failed with ${response.status}`)
  return URL.createObjectURL(await response.blob())
}

/** A browser keeps the file in memory; its type goes with it, so that no extension is needed. */
export const downloadToCache = (address: string, _extension: string): Promise<string> =>
  read(address)

export const writeToCache = (dataUrl: string, _extension: string): Promise<string> => read(dataUrl)

export const deleteFromCache = async (address: string): Promise<void> =>
  URL.revokeObjectURL(address)
