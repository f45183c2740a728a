import type {MediaAlbumEntry} from '../../../components/src/model/media/mediaAlbum/mediaAlbumRecords.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {filesOf} from './renditions.ts'
import {deleteFile} from './storedFiles.ts'

export type AlbumEntry = MediaAlbumEntry & {
  /** The original file. */
  file: {bucket: string; name: string}
  media: {ownerId: string; photoId: string}
}

const entryPath = (albumId: string, mediaId: string) => `mediaAlbums/${albumId}/${mediaId}`

export const readEntry = ({database}: World, albumId: string, mediaId: string) =>
  database.read<AlbumEntry>(entryPath(albumId, mediaId))

/** Newest first. */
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

/** Deleting an event also deletes its album, and uploads that weren't added to it yet. */
export const onAlbumsDeleted: DatabaseTrigger = (world, paths) => {
  for (const path of paths) {
    const [area, version, eventId = ''] = path
    const isEvent = area === 'events' && version === 'v2' && path.length === 3
    if (!isEvent || world.database.get(path) !== null) continue
    world.database.write({[`mediaAlbums/${eventId}`]: null})
    for (const file of world.files.values()) {
      if (file.name.startsWith(`mediaAlbum/${eventId}/`)) deleteFile(world, file)
    }
  }
}
