import {postAlbumUpdate} from '../chat/eventUpdates.ts'
import {isRecord} from '../checks.ts'
import {readEvent} from '../events/eventRecords.ts'
import {canEditEvent} from '../events/eventRights.ts'
import {FunctionError} from '../FunctionError.ts'
import {canSeeAlbum} from '../media/albumRights.ts'
import {addEntry, readEntries, readEntry, removeEntry} from '../media/mediaAlbums.ts'
import {readSize} from '../media/pictureSize.ts'
import {buildMediaRecord, storeThumbnail, filesOf} from '../media/renditions.ts'
import {deleteFile, findFile} from '../media/storedFiles.ts'
import {readId, readNumber, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'

/** Returns an event's album, whose id is that of the event, if the caller has access. */
function requireAlbum(payload: Payload, call: Call) {
  const {database} = call.world
  const person = requirePerson(call)
  const albumId = readId(payload, 'albumId')
  const event = readEvent(database, albumId)
  if (!event || !canSeeAlbum(database, albumId, event, person)) {
    throw new FunctionError('permission-denied', 'Only for users with access to the event')
  }
  return {albumId, event, person}
}

const readList = (payload: Payload, field: string): unknown[] => {
  const list = payload[field]
  return Array.isArray(list) ? list : []
}

async function addMedia(media: unknown, payload: Payload, call: Call) {
  const {albumId, person} = requireAlbum(payload, call)
  if (!isRecord(media)) throw new FunctionError('invalid-argument', 'An item of "media" is invalid')
  const photoId = readId(media, 'mediaId')
  if (readEntry(call.world, albumId, photoId)) return
  const file = findFile(
    call.world,
    readText(media, 'storageBucket'),
    readText(media, 'storagePath'),
  )
  // Users can only add their own files, because removing an entry deletes its file.
  if (file?.ownerId !== person.userId || !file.name.startsWith(`mediaAlbum/${albumId}/`)) {
    throw new FunctionError(
      'permission-denied',
      'The file is not the caller’s upload to this album',
    )
  }
  const renditions = await buildMediaRecord(call.world, file, readSize(media.height, media.width))
  // While the file was processed, the event may have been deleted or the guest banned.
  try {
    requireAlbum(payload, call)
  } catch (error) {
    const isShown = readEntry(call.world, albumId, photoId) !== null
    for (const stored of isShown ? [] : filesOf(call.world, file)) deleteFile(call.world, stored)
    throw error
  }
  const thumbnail = isRecord(media.thumbnail) && storeThumbnail(call.world, file, media.thumbnail)
  const now = Date.now()
  addEntry(call.world, albumId, {
    addedAt: now,
    file: {bucket: file.bucket, name: file.name},
    media: {
      ...renditions,
      ...(thumbnail && {imageHighRes: thumbnail}),
      creationTimestamp: now,
      ownerId: person.userId,
      photoId,
    },
    // A time in the future would keep the entry at the top of the album.
    order: Math.min(readNumber(media, 'creationTimestamp') || now, now),
    uploadSource: payload.uploadSource === 'TopicMessage' ? 'TopicMessage' : 'MediaAlbum',
  })
}

export const mediaFetchTypes = {
  mediaAlbum: (payload, call) => {
    const {albumId} = requireAlbum(payload, call)
    const entries = readEntries(call.world, albumId)
    const shown = entries.slice(0, readNumber(payload, 'limit') || undefined)
    return {
      album: {id: albumId},
      entries: shown.map(({file: _file, ...entry}) => entry),
      totalEntryCount: entries.length,
    }
  },
} satisfies Callables

export const mediaCreateTypes = {
  mediaAlbumEntries: async (payload, call) => {
    const {albumId, person} = requireAlbum(payload, call)
    const added = readList(payload, 'media')
    for (const media of added) await addMedia(media, payload, call)
    if (added.length > 0) postAlbumUpdate(call.world.database, albumId, person.userId)
    return {album: {id: albumId}}
  },
} satisfies Callables

export const mediaRemoveTypes = {
  mediaAlbumEntries: (payload, call) => {
    const {albumId, event, person} = requireAlbum(payload, call)
    const entries = readList(payload, 'mediaIds').flatMap(
      mediaId => readEntry(call.world, albumId, readId({mediaId}, 'mediaId')) ?? [],
    )
    const mayRemoveAll = canEditEvent(call.world.database, event, person)
    if (!mayRemoveAll && entries.some(({media}) => media.ownerId !== person.userId)) {
      throw new FunctionError('permission-denied', 'Only hosts can remove uploads of others')
    }
    for (const entry of entries) removeEntry(call.world, albumId, entry)
    return null
  },
} satisfies Callables
