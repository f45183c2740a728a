export type CropArea = {height: number; width: number; x: number; y: number}

export const CreateImageFromDataUri = async (source: string) => {
  const picture = new Image()
  picture.src = source
  await picture.decode()
  return picture
}

/** Crops an image to an area in image pixels and returns the result's blob URL. */
export const CropImage = async (source: string, area: CropArea, contentType: string) => {
  const canvas = document.createElement('canvas')
  canvas.height = area.height
  canvas.width = area.width
  const picture = await CreateImageFromDataUri(source)
  canvas.getContext('2d')?.drawImage(picture, -area.x, -area.y)
  const file = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, contentType, 1))
  if (!file) throw new Error('The browser can’t encode this image type')
  return {contentType: file.type, uri: URL.createObjectURL(file)}
}
