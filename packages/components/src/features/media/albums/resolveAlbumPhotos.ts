import type {MediaRecord} from '@/model/media/mediaRecords'

type AddedAt = Readonly<Record<string, number>>
type Photos = Readonly<Record<string, MediaRecord>>
type Album = {
  /** Ids of photos that the album lists and the device lacks. */
  missing: readonly string[]
  /** The newest addition first. */
  photos: readonly MediaRecord[]
}

const emptyAlbum: Album = {missing: [], photos: []}

/** Thousands of photos take their time, and several screens show the same album. */
const known = new WeakMap<AddedAt, {album: Album; source: Photos}>()

export const resolveAlbumPhotos = (addedAt?: AddedAt, source?: Photos): Album => {
  if (!addedAt || !source) return emptyAlbum
  const last = known.get(addedAt)
  if (last?.source === source) return last.album
  const missing: string[] = []
  const photos: MediaRecord[] = []
  const entries = Object.entries(addedAt).sort(([, left], [, right]) => right - left)
  for (const [photoId] of entries) {
    const photo = source[photoId]
    if (photo) photos.push(photo)
    else missing.push(photoId)
  }
  const album = {missing, photos}
  known.set(addedAt, {album, source})
  return album
}
