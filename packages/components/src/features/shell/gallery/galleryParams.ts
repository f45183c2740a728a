/** The gallery's screens: a list, and a page for one group of controls or one story. */
export type GalleryParams = {
  GalleryList: undefined
  GalleryPiece: {group: string; story?: string}
}
