import {audienceOf} from '../content/benefits.ts'
import type {Database} from '../database/Database.ts'
import {hostIds, holdingGroupIds, readEvent} from '../events/eventRecords.ts'
import {isEventFor} from '../events/eventRights.ts'
import {hasBlockBetween} from '../records/blocks.ts'
import {isAdmitted} from '../records/admission.ts'
import {isLeader} from '../records/membership.ts'
import {canReach} from '../records/reach.ts'
import type {Person} from '../signIn/Accounts.ts'
import {findPartner} from './participants.ts'
import {chatStatePath, isOpen, isPrivate, isTopic, readMembers} from './threads.ts'
import type {Thread} from './threads.ts'

export type Place = {database: Database; person: Person | null; thread: Thread; threadId: string}

const belongsToGroup = ({database, person, thread}: Place) =>
  person !== null &&
  audienceOf(database, thread).some(
    groupId => isAdmitted(database, groupId, person.userId) || isLeader(database, groupId, person),
  )

export const isParticipant = ({database, person, thread, threadId}: Place) =>
  person !== null && person.userId in readMembers(database, threadId, thread)

const isEventPlace = ({thread}: Place) => thread.chatType === 'chatEvent'

/** Whoever took part goes on only as long as they belong to the group, or to the event. */
export function maySee(place: Place) {
  const {database, person, thread, threadId} = place
  if (!person || person.isAnonymous) return false
  if (isPrivate(thread)) return isParticipant(place)
  if (!isEventPlace(place)) {
    return belongsToGroup(place) && (isTopic(thread) || isOpen(thread) || isParticipant(place))
  }
  const event = readEvent(database, threadId)
  return event !== null && !event.isDraft && isEventFor(database, threadId, event, person.userId)
}

/** Anybody who can open the conversation may be called into it. */
export const canBeCalled =
  (database: Database, threadId: string, thread: Thread) => (userId: string) =>
    maySee({
      database,
      person: {claims: {}, email: '', isAnonymous: false, phoneNumber: '', userId},
      thread,
      threadId,
    })

/** From when on somebody reads a conversation; its people alone are in one that has such a time. */
export const historyStart = ({database, person, thread, threadId}: Place) => {
  const isPartial = thread.chatType === 'chatGroup' || thread.chatSubType === 'private'
  if (!isPartial || !person) return 0
  return database.read<number>(`${chatStatePath(threadId, thread, person.userId)}/joinedAt`) ?? 0
}

/** Leads the group, or one of those that hold the event or share the benefit. */
export function leadsPlace({database, person, thread, threadId}: Place) {
  const event = thread.chatType === 'chatEvent' ? readEvent(database, threadId) : null
  const groupIds = event ? holdingGroupIds(event) : audienceOf(database, thread)
  return groupIds.some(groupId => isLeader(database, groupId, person))
}

const partnerOf = ({database, person, thread, threadId}: Place) =>
  thread.chatType === 'chatDirect' && person
    ? findPartner(database, threadId, person.userId)
    : undefined

/** Nothing reaches an account that was deleted. */
export function isPartnerGone(place: Place) {
  const otherId = partnerOf(place)
  return otherId !== undefined && place.database.read(`userSettings/${otherId}`) === null
}

/**
 * Whom the other one has blocked, and who has blocked them, send nothing to each other. Nobody is brought
 * back to a chat by whom they have nothing to do with any more.
 */
export function isCutOff(place: Place) {
  const {database, person, thread, threadId} = place
  const otherId = partnerOf(place)
  if (!person || otherId === undefined) return false
  if (hasBlockBetween(database, person.userId, otherId) || isPartnerGone(place)) return true
  const isThere = otherId in readMembers(database, threadId, thread)
  return !isThere && !canReach(database, person.userId, otherId)
}

export function mayWrite(place: Place) {
  const {thread} = place
  if (isCutOff(place)) return false
  if (thread.chatType === 'announcement') return leadsPlace(place)
  return isTopic(thread) ? maySee(place) : isParticipant(place)
}

/** Mentions everybody and sends them an e-mail. */
export function mayAnnounce(place: Place) {
  const {database, person, thread, threadId} = place
  // The support team may, to those whom it helps.
  if (!person || (isPrivate(thread) && thread.chatType !== 'support')) return false
  const event = isEventPlace(place) ? readEvent(database, threadId) : null
  return (
    leadsPlace(place) ||
    (event !== null && hostIds(event).includes(person.userId)) ||
    readMembers(database, threadId, thread)[person.userId]?.type === 'moderator'
  )
}

/** Changes a chat's name and people, and removes others from it. */
export function mayEditChat(place: Place) {
  const {database, person, thread, threadId} = place
  if (!person) return false
  if (thread.chatType === 'chatGroup') return isParticipant(place)
  if (thread.chatType !== 'chatCommunity') return false
  const members = readMembers(database, threadId, thread)
  const isModerated = Object.values(members).some(({type}) => type === 'moderator')
  if (leadsPlace(place)) return true
  return isModerated ? members[person.userId]?.type === 'moderator' : person.userId in members
}

/** One's own; and, outside private chats, those who lead may delete for all. */
export const mayDelete = (place: Place, ownerId: string | undefined) =>
  place.person !== null &&
  (ownerId === place.person.userId || (!isPrivate(place.thread) && leadsPlace(place)))
