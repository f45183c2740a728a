import {isRecord, isText} from '../checks.ts'
import {mayKeep} from '../content/benefits.ts'
import type {Owner} from '../content/benefits.ts'
import {readEvent} from '../events/eventRecords.ts'
import {canSeeAlbum} from '../media/albumRights.ts'
import {readSettings} from '../records/people.ts'
import {participant} from './chatAccess.ts'
import {
  both,
  clearing,
  either,
  isPastTime,
  leader,
  member,
  nobody,
  self,
  signedIn,
  type AccessRule,
  type Condition,
} from './conditions.ts'

const ofChosenPhotos: Condition = ({group, ids, value, world}) =>
  ids.album !== 'all' &&
  typeof value === 'number' &&
  isPastTime(value) &&
  world.database.read(`communityPhotos/${group}/${ids.photo}`) !== null

/** A new record of one's own upload into a group that one belongs to. */
const ownUpload: Condition = request => {
  const {ids, person, value, world} = request
  if (!isRecord(value) || value.refOwnerId !== person?.userId) return false
  const known = world.database.read<{refOwnerId?: string}>(`uploadMetadata/${ids.upload}`)
  if (known && known.refOwnerId !== person?.userId) return false
  const group = value.refCommunityId
  return isText(group) && member({...request, group})
}

export const mediaAccess: readonly AccessRule[] = [
  ['communityPhotos|communityPhotoAlbums/$group', member, nobody],
  [
    'communityPhotoAlbums/$group/$album/photos/$photo',
    member,
    either(both(member, ofChosenPhotos), both(leader, clearing)),
  ],
  ['uploadMetadata/$upload', nobody, ownUpload],
]

const albumGuest: Condition = ({ids: {event: eventId = ''}, person, world: {database}}) => {
  const event = readEvent(database, eventId)
  return event !== null && canSeeAlbum(database, eventId, event, person)
}

/** Somebody who keeps such things in one of their groups: the folder is the same for all. */
const keeperOf =
  (permission: 'benefitsWrite' | 'pagesWrite'): Condition =>
  ({person, world: {database}}) =>
    person !== null &&
    Object.keys(readSettings(database, person.userId).communities ?? {}).some(communityId =>
      mayKeep(database, person.userId, {communityId}, permission),
    )

/** A picture stays while a group shows it that its owner no longer keeps such things for. */
const untilOthersShow =
  (folder: 'benefits' | 'pages', permission: 'benefitsWrite' | 'pagesWrite'): Condition =>
  ({ids: {file = ''}, person, world: {database}}) => {
    const list = {benefits: 'benefits', pages: 'documents'}[folder]
    const address = encodeURIComponent(`${folder}/${file}`)
    return Object.values(database.read<Record<string, Owner>>(list) ?? {}).every(
      record =>
        !JSON.stringify(record).includes(address) ||
        (person !== null && mayKeep(database, person.userId, record, permission)),
    )
  }

/**
 * Who may look into the storage's folders and put new files there. A file's address opens it to
 * whoever got it, and only its owner changes it.
 */
export const folderAccess: readonly AccessRule[] = [
  ['avatars', nobody, signedIn],
  [
    'benefits/$file',
    nobody,
    both(keeperOf('benefitsWrite'), untilOthersShow('benefits', 'benefitsWrite')),
  ],
  ['pages/$file', nobody, both(keeperOf('pagesWrite'), untilOthersShow('pages', 'pagesWrite'))],
  ['communities/$group/heroImage|icon', nobody, leader],
  // Private topics, events for some roles and drafts keep theirs here, too: records tell the addresses.
  ['communities/$group/events|threads', nobody, member],
  ['mediaAlbum/$event', albumGuest, albumGuest],
  // Messages tell the addresses: a list would also show what was sent before somebody came.
  ['privateChats/photos/$thread', nobody, participant],
  ['uploads/communityPhotos/$group', member, member],
  // Covers of events without a group.
  ['users/$user/events', nobody, both(signedIn, self)],
]
