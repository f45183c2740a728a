/** The gallery's own screens: the list, and one group of controls or one story. */
export type GalleryParams = {
  GalleryList: undefined
  GalleryPiece: {group: string; story?: string}
}
