import type {World} from '../World.ts'
import {filesOf, type Rendition} from './renditions.ts'
import {deleteFile} from './storedFiles.ts'

export type AlbumEntry = {
  addedAt: number
  media: Partial<Record<string, Rendition | number | string>> & {ownerId: string; photoId: string}
  /** Where the original lies. */
  file: {bucket: string; name: string}
  order: number
  uploadSource: string
}

const entryPath = (albumId: string, mediaId: string) => `mediaAlbums/${albumId}/${mediaId}`

export const readEntry = ({database}: World, albumId: string, mediaId: string) =>
  database.read<AlbumEntry>(entryPath(albumId, mediaId))

/** The newest first. */
export const readEntries = ({database}: World, albumId: string) =>
  Object.values(database.read<Record<string, AlbumEntry>>(`mediaAlbums/${albumId}`) ?? {}).toSorted(
    (left, right) => right.order - left.order,
  )

export const addEntry = ({database}: World, albumId: string, entry: AlbumEntry) =>
  database.write({[entryPath(albumId, entry.media.photoId)]: entry})

export function removeEntry(world: World, albumId: string, {file, media}: AlbumEntry) {
  world.database.write({[entryPath(albumId, media.photoId)]: null})
  for (const stored of filesOf(world, {...file, ownerId: media.ownerId})) deleteFile(world, stored)
}
