import type {MediaRecord} from '../mediaRecords'

type AddedAt = Readonly<Record<string, number>>
type Photos = Readonly<Record<string, MediaRecord>>

const noPhotos: readonly MediaRecord[] = Object.freeze([])

/** An album's photos, the newest addition first. */
export const listAlbumPhotos = (addedAt?: AddedAt, photos?: Photos): readonly MediaRecord[] => {
  if (!addedAt || !photos) return noPhotos
  return Object.entries(addedAt)
    .sort(([, left], [, right]) => right - left)
    .flatMap(([photoId]) => photos[photoId] ?? [])
}

export const findMissingPhotos = (addedAt: AddedAt = {}, photos: Photos = {}) =>
  Object.keys(addedAt).filter(photoId => !photos[photoId])
