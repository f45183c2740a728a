/** Pictures are pasted in browsers only. */
export const AlbumUploaderForWeb = (): null => null
