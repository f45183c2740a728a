import {readEvent} from '../events/eventRecords.ts'
import {isRecord} from '../functions/callable.ts'
import {canSeeAlbum} from '../media/albumRights.ts'
import {participant} from './chatAccess.ts'
import {
  both,
  clearing,
  either,
  leader,
  member,
  nobody,
  signedIn,
  type AccessRule,
  type Who,
} from './who.ts'

const ofChosenPhotos: Who = ({ids, value}) => ids.album !== 'all' && typeof value === 'number'

/** A record of one's own upload into a group that one belongs to. */
const ownUpload: Who = request => {
  const {person, value} = request
  if (!isRecord(value) || value.refOwnerId !== person?.userId) return false
  return member({...request, group: String(value.refCommunityId)})
}

export const mediaAccess: readonly AccessRule[] = [
  ['communityPhotos|communityPhotoAlbums/$group', member, nobody],
  [
    'communityPhotoAlbums/$group/$album/photos/$photo',
    member,
    either(both(member, ofChosenPhotos), both(leader, clearing)),
  ],
  ['uploadMetadata/$', nobody, ownUpload],
]

const albumGuest: Who = ({ids: {event: eventId = ''}, person, world: {database}}) => {
  const event = readEvent(database, eventId)
  return event !== null && canSeeAlbum(database, eventId, event, person)
}

/**
 * Who may look into the storage's folders and put new files there. A file's address opens it to
 * whoever got it, and only its owner changes it.
 */
export const folderAccess: readonly AccessRule[] = [
  ['avatars|benefits|pages', signedIn, signedIn],
  ['communities/$group/heroImage|icon', signedIn, leader],
  ['communities/$group/events|threads', member, member],
  // Covers of events without a group.
  ['communities/events', signedIn, signedIn],
  ['mediaAlbum/$event', albumGuest, albumGuest],
  ['privateChats/photos/$thread', participant, participant],
  ['uploads/communityPhotos/$group', member, member],
]
