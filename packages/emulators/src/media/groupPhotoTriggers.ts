import {isRecord} from '../checks.ts'
import {isValidKey} from '../database/values.ts'
import {isAdmitted} from '../records/admission.ts'
import {readPermissions} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {readSize} from './pictureSize.ts'
import {buildMediaRecord, filesOf} from './renditions.ts'
import {deleteFile, findFile} from './storedFiles.ts'

/** Record that the app writes after it has uploaded a photo for a group. */
type UploadRecord = {
  creationTimestamp?: number
  refCommunityId: string
  refOwnerId: string
  refPhotoId: string
  sourceHeight?: number
  sourceWidth?: number
  storageBucket: string
  storagePath: string
}

const folderOf = (groupId: string) => `uploads/communityPhotos/${groupId}/`

const mayAddPhotos = ({database}: World, groupId: string, ownerId: string) =>
  isAdmitted(database, groupId, ownerId) ||
  readPermissions(database, groupId, ownerId).admin === true

async function publish(world: World, upload: UploadRecord) {
  const {refCommunityId: groupId, refOwnerId: ownerId, refPhotoId: photoId} = upload
  const file = findFile(world, upload.storageBucket, upload.storagePath)
  if (file?.ownerId !== ownerId || !file.name.startsWith(folderOf(groupId))) return
  if (!isValidKey(photoId)) return
  if (world.database.read(`communityPhotos/${groupId}/${photoId}`)) return
  const size = readSize(upload.sourceHeight, upload.sourceWidth)
  const renditions = await buildMediaRecord(world, file, size)
  // Another photo may have been stored under this id in the meantime.
  if (world.database.read(`communityPhotos/${groupId}/${photoId}`)) return
  // Resizing takes time, and the user may have been banned since.
  if (!mayAddPhotos(world, groupId, ownerId)) {
    for (const stored of filesOf(world, file)) deleteFile(world, stored)
    return
  }
  // Clients request photos newer than their latest one, so `creationTimestamp` is the time of
  // publication. The album uses the time of the upload, because large photos take longer to process.
  const now = Date.now()
  const uploadedAt = Math.min(upload.creationTimestamp ?? now, now)
  world.database.write({
    [`communityPhotos/${groupId}/${photoId}`]: {
      ...renditions,
      communityId: groupId,
      creationTimestamp: now,
      ownerId,
      photoId,
    },
    [`communityPhotoAlbums/${groupId}/all/albumName`]: 'All Photos',
    [`communityPhotoAlbums/${groupId}/all/photos/${photoId}`]: uploadedAt,
  })
}

const publishLater = (world: World, upload: unknown) => {
  if (!isRecord(upload)) return
  world.journal.afterCommit(() => {
    publish(world, upload as UploadRecord).catch(error =>
      console.error('Publishing a photo failed', error),
    )
  })
}

/** Publishes photos that were uploaded but not processed when the process ended. */
export function publishPendingPhotos(world: World) {
  for (const upload of Object.values(world.database.read<object>('uploadMetadata') ?? {})) {
    publishLater(world, upload)
  }
}

/** Removing a photo from the album of all photos deletes it from every album, with its files. */
function deletePhoto(world: World, groupId: string, photoId: string) {
  const {database} = world
  const ownerId = database.read(`communityPhotos/${groupId}/${photoId}/ownerId`)
  const albums = database.read<Record<string, unknown>>(`communityPhotoAlbums/${groupId}`) ?? {}
  const paths = [
    `communityPhotos/${groupId}/${photoId}`,
    ...Object.keys(albums).map(
      albumId => `communityPhotoAlbums/${groupId}/${albumId}/photos/${photoId}`,
    ),
  ]
  database.write(Object.fromEntries(paths.map(path => [path, null])))
  for (const file of world.files.values()) {
    const isOfPhoto = file.name.startsWith(folderOf(groupId) + photoId) && file.ownerId === ownerId
    if (!isOfPhoto) continue
    for (const stored of filesOf(world, file)) deleteFile(world, stored)
  }
}

export const onGroupPhotosChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  for (const path of paths) {
    const [area, id = '', albumId, field, photoId] = path
    if (area === 'uploadMetadata') publishLater(world, database.read(`uploadMetadata/${id}`))
    const isRemoval =
      area === 'communityPhotoAlbums' && albumId === 'all' && field === 'photos' && photoId
    if (!isRemoval || database.get(path) !== null) continue
    if (database.read(`communityPhotos/${id}/${photoId}`)) deletePhoto(world, id, photoId)
  }
}
