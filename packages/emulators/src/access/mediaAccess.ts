import {isRecord, isText} from '../checks.ts'
import {canEditContent} from '../content/benefits.ts'
import type {ContentOwner} from '../content/benefits.ts'
import {readEvent} from '../events/eventRecords.ts'
import {canSeeAlbum} from '../media/albumRights.ts'
import {readSettings} from '../records/people.ts'
import {participant} from './chatAccess.ts'
import {
  allOf,
  isDeletion,
  anyOf,
  isPastOrNow,
  leader,
  member,
  nobody,
  self,
  signedIn,
  type AccessRule,
  type Condition,
} from './conditions.ts'

const isExistingPhoto: Condition = ({group, ids, value, world}) =>
  ids.album !== 'all' &&
  isPastOrNow(value) &&
  world.database.read(`communityPhotos/${group}/${ids.photo}`) !== null

/** Allows the record of a user's own upload, in a group that they are a member of. */
const isOwnUpload: Condition = request => {
  const {ids, person, value, world} = request
  if (!isRecord(value) || value.refOwnerId !== person?.userId) return false
  const existing = world.database.read<{refOwnerId?: string}>(`uploadMetadata/${ids.upload}`)
  if (existing && existing.refOwnerId !== person?.userId) return false
  const group = value.refCommunityId
  return isText(group) && member({...request, group})
}

export const mediaAccess: readonly AccessRule[] = [
  ['communityPhotos|communityPhotoAlbums/$group', member, nobody],
  [
    'communityPhotoAlbums/$group/$album/photos/$photo',
    member,
    anyOf(allOf(member, isExistingPhoto), allOf(leader, isDeletion)),
  ],
  ['uploadMetadata/$upload', nobody, isOwnUpload],
]

const albumViewer: Condition = ({ids: {event: eventId = ''}, person, world: {database}}) => {
  const event = readEvent(database, eventId)
  return event !== null && canSeeAlbum(database, eventId, event, person)
}

/** All groups share the folder, so the right in any one of them is enough. */
const editorInAnyGroup =
  (permission: 'benefitsWrite' | 'pagesWrite'): Condition =>
  ({person, world: {database}}) =>
    person !== null &&
    Object.keys(readSettings(database, person.userId).communities ?? {}).some(communityId =>
      canEditContent(database, person.userId, {communityId}, permission),
    )

/** Protects pictures that are still used by a group in which the user has lost this right. */
const isNotShownByOtherGroups =
  (folder: 'benefits' | 'pages', permission: 'benefitsWrite' | 'pagesWrite'): Condition =>
  ({ids: {file = ''}, person, world: {database}}) => {
    const list = {benefits: 'benefits', pages: 'documents'}[folder]
    const address = encodeURIComponent(`${folder}/${file}`)
    return Object.values(database.read<Record<string, ContentOwner>>(list) ?? {}).every(
      record =>
        !JSON.stringify(record).includes(address) ||
        (person !== null && canEditContent(database, person.userId, record, permission)),
    )
  }

/**
 * Read and write access to storage folders. Anybody with a file's download URL can read it, and only its
 * owner can change it.
 */
export const folderAccess: readonly AccessRule[] = [
  ['avatars', nobody, signedIn],
  [
    'benefits/$file',
    nobody,
    allOf(editorInAnyGroup('benefitsWrite'), isNotShownByOtherGroups('benefits', 'benefitsWrite')),
  ],
  [
    'pages/$file',
    nobody,
    allOf(editorInAnyGroup('pagesWrite'), isNotShownByOtherGroups('pages', 'pagesWrite')),
  ],
  ['communities/$group/heroImage|icon', nobody, leader],
  // Not listable: some pictures belong to private topics, drafts or events for certain roles.
  ['communities/$group/events|threads', nobody, member],
  ['mediaAlbum/$event', albumViewer, albumViewer],
  // Not listable: participants get the URLs from messages, and only from those sent since they joined.
  ['privateChats/photos/$thread', nobody, participant],
  ['uploads/communityPhotos/$group', member, member],
  // Covers of events that belong to no group.
  ['users/$user/events', nobody, allOf(signedIn, self)],
]
