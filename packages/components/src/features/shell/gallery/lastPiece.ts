import {galleryStorage} from '@/features/gallery/galleryStorage'
import type {GalleryParams} from './galleryParams'

type Piece = GalleryParams['GalleryPiece']

const key = 'gallery/lastPiece'

export const keepLastPiece = ({group, story}: Piece) =>
  galleryStorage.setItem(key, JSON.stringify({group, story}))

/** What was looked at last; nothing on a new device. */
export const readLastPiece = async (): Promise<Piece | undefined> => {
  const text = await galleryStorage.getItem(key)
  return text ? JSON.parse(text) : undefined
}
