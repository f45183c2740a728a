/** Only browsers support pasting images here. */
export const AlbumUploaderForWeb = (): null => null
