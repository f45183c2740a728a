import type {MediaRecord} from '@/model/media/mediaRecords'

type AddedAt = Readonly<Record<string, number>>
type Photos = Readonly<Record<string, MediaRecord>>
type Album = {
  /** Ids of photos in the album that haven't loaded yet. */
  missing: readonly string[]
  /** The latest added first. */
  photos: readonly MediaRecord[]
}

const emptyAlbum: Album = {missing: [], photos: []}

/** Caches the result: sorting thousands of photos is slow, and several screens show the same album. */
const cache = new WeakMap<AddedAt, {album: Album; loadedPhotos: Photos}>()

export const resolveAlbumPhotos = (addedAt?: AddedAt, loadedPhotos?: Photos): Album => {
  if (!addedAt || !loadedPhotos) return emptyAlbum
  const cached = cache.get(addedAt)
  if (cached?.loadedPhotos === loadedPhotos) return cached.album
  const missing: string[] = []
  const photos: MediaRecord[] = []
  const entries = Object.entries(addedAt).sort(([, left], [, right]) => right - left)
  for (const [photoId] of entries) {
    const photo = loadedPhotos[photoId]
    if (photo) photos.push(photo)
    else missing.push(photoId)
  }
  const album = {missing, photos}
  cache.set(addedAt, {album, loadedPhotos})
  return album
}
