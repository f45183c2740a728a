import type {Database} from '../database/Database.ts'
import {MINUTE} from '../durations.ts'
import {hasBlockBetween, hasBlocked} from '../records/blocks.ts'
import {isAdmitted} from '../records/admission.ts'
import {
  findMember,
  isBanned,
  wasRemovedSince,
  readPermissions,
  readRoleMemberIds,
} from '../records/membership.ts'
import {isAcquainted} from '../records/contactRights.ts'
import type {Person} from '../signIn/Accounts.ts'
import {
  eventEnd,
  hasEnded,
  hostingGroupIds,
  hostIds,
  invitedGroupIds,
  readAnswer,
  readEvent,
} from './eventRecords.ts'
import type {EventRecord, Going} from './eventRecords.ts'

/**
 * A group's event is hosted by its members: whoever leaves hands it over. Past ones go on naming their hosts:
 * whom a leader has removed since runs them no more, though they come back.
 */
export function isHost(database: Database, event: EventRecord, userId: string) {
  const {communityId: groupId, ownerId} = event
  if (ownerId !== userId && !hostIds(event).includes(userId)) return false
  if (!groupId) return true
  return (
    findMember(database, groupId, userId) !== null &&
    !wasRemovedSince(database, eventEnd(event), {groupId, userId})
  )
}

/** Who changes all events of a group, and so sees them, also those for roles that they don't hold. */
export function canEditAllEvents(database: Database, groupId: string, userId: string) {
  const {admin, eventsWrite} = readPermissions(database, groupId, userId)
  return admin === true || (eventsWrite === true && isAdmitted(database, groupId, userId))
}

export function canEditEvent(database: Database, event: EventRecord, person: Person | null) {
  if (!person) return false
  if (person.claims.admin === true || isHost(database, event, person.userId)) return true
  return !!event.communityId && canEditAllEvents(database, event.communityId, person.userId)
}

/** Any role at all restricts an event; only those ticked admit. */
export const isForRoles = ({roleIds}: EventRecord) => Object.keys(roleIds ?? {}).length > 0

export const hasEventRole = (
  database: Database,
  {communityId = '', roleIds = {}}: EventRecord,
  id: string,
) =>
  Object.keys(roleIds).some(
    roleId => roleIds[roleId] && readRoleMemberIds(database, communityId, roleId).includes(id),
  )

const isInHostingGroup = (database: Database, event: EventRecord, id: string) =>
  hostingGroupIds(event).some(groupId => findMember(database, groupId, id))

/** The group that somebody finds an event in: one of their own, where several hold it. */
export const findGroupForUser = (database: Database, event: EventRecord, id: string) =>
  hostingGroupIds(event).find(groupId => findMember(database, groupId, id)) ?? event.communityId

/** Whoever was banned from a group, or blocked by a personal event's host, comes as no guest either. */
export function isBannedFromEvent(database: Database, event: EventRecord, id: string) {
  const {communityId, ownerId = ''} = event
  if (!communityId) return hasBlocked(database, ownerId, id)
  if (isBanned(database, communityId, id)) return true
  const isBannedSomewhere = hostingGroupIds(event).some(groupId => isBanned(database, groupId, id))
  return isBannedSomewhere && !isInHostingGroup(database, event, id)
}

/** The members for whom an event is held. */
const isOpenToMembersOf = (
  database: Database,
  event: EventRecord,
  id: string,
  groupIds = hostingGroupIds(event),
) =>
  isForRoles(event)
    ? hasEventRole(database, event, id) && isAdmitted(database, event.communityId ?? '', id)
    : groupIds.some(groupId => isAdmitted(database, groupId, id))

/** The app shows it to the members of groups that are still asked to hold it as well. */
const isListedForMember = (database: Database, event: EventRecord, id: string) =>
  isOpenToMembersOf(database, event, id, [...hostingGroupIds(event), ...invitedGroupIds(event)])

/** What lets people from outside in. Whoever says no stays outside. */
const guestAnswers: readonly (Going | undefined)[] = ['invited', 'maybe', 'yes']

/** Where members alone register, an interest from outside is left over from a membership. */
const isLeftoverInterest = (event: EventRecord, going: Going | undefined) =>
  going === 'maybe' &&
  !!event.communityId &&
  event.requiresCommunitySignUp !== false &&
  !isForRoles(event)

/** They were at it as a member; what is said there since is for those who still are. */
const hasLeftPastRoleEvent = (database: Database, event: EventRecord, id: string) =>
  isForRoles(event) &&
  hasEnded(event) &&
  database.read(`communityAlumni/${event.communityId}/${id}`) !== null

/** Handing over what somebody hosts renews their own answer, in the moment after they have left. */
const handoverPeriod = MINUTE

/**
 * Whoever still comes to an event after leaving its group was told that the group rings them no more. Who
 * answers again since then is a guest like any other.
 */
export function hasLeftGroupOf(database: Database, eventId: string, userId: string) {
  const event = readEvent(database, eventId)
  if (!event || isInHostingGroup(database, event, userId)) return false
  const {timestampLastModified = 0} = readAnswer(database, eventId, userId) ?? {}
  return hostingGroupIds(event).some(groupId => {
    const leftAt = database.readNumber(`communityAlumni/${groupId}/${userId}/timestampCreation`)
    return leftAt > 0 && timestampLastModified < leftAt + handoverPeriod
  })
}

/** Those who find an event in their lists, see who comes and belong to its chat. */
export function isEventFor(database: Database, eventId: string, event: EventRecord, id: string) {
  if (isHost(database, event, id)) return true
  if (isBannedFromEvent(database, event, id)) return false
  if (isListedForMember(database, event, id)) return true
  // Also where roles decide: only those who may invite to the event ask somebody from outside.
  const going = readAnswer(database, eventId, id)?.going
  return (
    guestAnswers.includes(going) &&
    !isLeftoverInterest(event, going) &&
    !hasLeftPastRoleEvent(database, event, id)
  )
}

/** Those who see an event's pictures and are asked how it was: an interest alone isn't enough. */
export function takesPart(database: Database, eventId: string, event: EventRecord, id: string) {
  if (isHost(database, event, id)) return true
  if (isBannedFromEvent(database, event, id)) return false
  return (
    isListedForMember(database, event, id) || readAnswer(database, eventId, id)?.going === 'yes'
  )
}

/** The groups whose members somebody may call to an event: another one may have banned them since. */
export const listGroupsNotBanning = (database: Database, event: EventRecord, senderId: string) =>
  hostingGroupIds(event).filter(groupId => !isBanned(database, groupId, senderId))

/** Who can be called to an event by name. Whoever is only asked, or whose group is, has agreed to nothing. */
export function isMentionableInEvent(
  database: Database,
  eventId: string,
  event: EventRecord,
  {senderId, userId}: {senderId: string; userId: string},
) {
  if (!isEventFor(database, eventId, event, userId)) return false
  const {going, hosting} = readAnswer(database, eventId, userId) ?? {}
  const hasAgreed = hosting === true || going === 'yes' || going === 'maybe'
  return (
    hasAgreed ||
    isOpenToMembersOf(database, event, userId, listGroupsNotBanning(database, event, senderId))
  )
}

/** Whom somebody may put on an event's list: themselves, who stands there, and whom they can reach. */
export function mayRegister(
  database: Database,
  eventId: string,
  event: EventRecord,
  {byUserId, userId}: {byUserId: string; userId: string},
) {
  if (isBannedFromEvent(database, event, userId)) return false
  if (userId === byUserId) return true
  if (guestAnswers.includes(readAnswer(database, eventId, userId)?.going)) return true
  return event.communityId
    ? isInHostingGroup(database, event, userId) && !hasBlockBetween(database, byUserId, userId)
    : isAcquainted(database, byUserId, userId)
}

/** Events are passed on as links: whoever has the id may look, unless it is for some roles only. */
export function canReadEvent(
  database: Database,
  eventId: string,
  event: EventRecord,
  person: Person | null,
) {
  if (canEditEvent(database, event, person)) return true
  if (event.isDraft) return false
  if (!isForRoles(event)) return true
  return person !== null && isEventFor(database, eventId, event, person.userId)
}

export function canReadAttendance(
  database: Database,
  eventId: string,
  event: EventRecord,
  person: Person | null,
) {
  if (!person || event.isDraft) return false
  if (isEventFor(database, eventId, event, person.userId)) return true
  if (isForRoles(event)) return false
  // A personal event has no group whose members could be asked for.
  if (person.claims.admin === true) return true
  return (
    !event.communityId && !person.isAnonymous && !isBannedFromEvent(database, event, person.userId)
  )
}
