import {galleryStorage} from '@/features/gallery/galleryStorage'
import type {GalleryParams} from './galleryParams'

type Piece = GalleryParams['GalleryPiece']

const key = 'gallery/lastPiece'

export const saveLastPiece = ({group, story}: Piece) =>
  galleryStorage.setItem(key, JSON.stringify({group, story}))

/** The last opened control or story; undefined if there is none. */
export const readLastPiece = async (): Promise<Piece | undefined> => {
  const text = await galleryStorage.getItem(key)
  return text ? JSON.parse(text) : undefined
}
