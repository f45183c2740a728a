import {eventEnd} from '../../../components/src/model/events/eventRecords.ts'
import type {Database} from '../database/Database.ts'
import {MINUTE} from '../durations.ts'
import {hasMutedGroup} from '../notifications/notificationSwitches.ts'
import {hasBlockBetween, hasBlocked} from '../records/blocks.ts'
import {isAdmitted} from '../records/admission.ts'
import {
  findMember,
  hasRole,
  isBanned,
  wasRemovedSince,
  readPermissions,
} from '../records/membership.ts'
import {sharesGroup} from '../records/contactRights.ts'
import type {Person} from '../signIn/Accounts.ts'
import {
  hasEnded,
  hostIds,
  hostingGroupIds,
  invitedGroupIds,
  isHostedBy,
  isInterested,
  readAnswer,
  readEvent,
} from './eventRecords.ts'
import type {EventRecord, Going} from './eventRecords.ts'

/** Whether a leader has removed the user from the group since its event ended. */
const wasRemovedAfter = (database: Database, event: EventRecord, userId: string) =>
  !!event.communityId &&
  wasRemovedSince(database, eventEnd(event), {groupId: event.communityId, userId})

/**
 * Whether the user may manage the event as its host. In a group's event, only current members may. If a
 * leader has removed the user since a past event, joining again doesn't restore this.
 */
export function isHost(database: Database, event: EventRecord, userId: string) {
  if (!isHostedBy(event, userId)) return false
  if (!event.communityId) return true
  return (
    findMember(database, event.communityId, userId) !== null &&
    !wasRemovedAfter(database, event, userId)
  )
}

/** Hosts who left the group by themselves can still announce in the chats of their past events. */
export const mayAnnounceAsHost = (database: Database, event: EventRecord, userId: string) =>
  hostIds(event).includes(userId) && !wasRemovedAfter(database, event, userId)

/**
 * Whether the user may edit all events of a group, and therefore see those for roles that they don't have.
 */
export function canEditAllEvents(database: Database, groupId: string, userId: string) {
  const {admin, eventsWrite} = readPermissions(database, groupId, userId)
  return admin === true || (eventsWrite === true && isAdmitted(database, groupId, userId))
}

export function canEditEvent(database: Database, event: EventRecord, person: Person | null) {
  if (!person) return false
  if (person.claims.admin === true || isHost(database, event, person.userId)) return true
  return !!event.communityId && canEditAllEvents(database, event.communityId, person.userId)
}

/**
 * The event as the user may see it. Groups that haven't agreed to host it are shown only to the event's editors
 * and to their own members.
 */
export function hideCollabInvites(database: Database, event: EventRecord, person: Person | null) {
  const isVisible = ([groupId, {status}]: [string, {status?: string}]) =>
    status === 'accepted' || (person && findMember(database, groupId, person.userId))
  const collaborators = Object.entries(event.collaborators ?? {})
  const visible = collaborators.filter(isVisible)
  if (visible.length === collaborators.length || canEditEvent(database, event, person)) return event
  return {...event, collaborators: visible.length > 0 ? Object.fromEntries(visible) : undefined}
}

/**
 * Whether the event is limited to roles. A role with the value `false` limits it too, but doesn't give
 * access.
 */
export const isForRoles = ({roleIds}: EventRecord) => Object.keys(roleIds ?? {}).length > 0

export const hasEventRole = (
  database: Database,
  {communityId = '', roleIds = {}}: EventRecord,
  id: string,
) =>
  Object.keys(roleIds).some(roleId => roleIds[roleId] && hasRole(database, communityId, roleId, id))

const isInHostingGroup = (database: Database, event: EventRecord, id: string) =>
  hostingGroupIds(event).some(groupId => findMember(database, groupId, id))

/**
 * The user's own group, of several that share an event or a benefit. Prefers one that they have access to and
 * haven't muted.
 */
export function findOwnGroup(database: Database, groupIds: readonly string[], userId: string) {
  const ownIds = groupIds.filter(groupId => findMember(database, groupId, userId))
  const isActive = (groupId: string) =>
    isAdmitted(database, groupId, userId) && !hasMutedGroup(database, userId, groupId)
  return ownIds.find(isActive) ?? ownIds[0]
}

/** The group in which the user finds the event: one of their own, if several groups host it. */
export const findGroupForUser = (database: Database, event: EventRecord, id: string) =>
  findOwnGroup(database, hostingGroupIds(event), id) ?? event.communityId

/**
 * Whether the user may not come, not even as a guest: the event's group has banned them, or the owner of a
 * personal event has blocked them. Bans of collaborating groups don't apply to members of another hosting
 * group.
 */
export function isBannedFromEvent(database: Database, event: EventRecord, id: string) {
  const {communityId, ownerId = ''} = event
  if (!communityId) return hasBlocked(database, ownerId, id)
  if (isBanned(database, communityId, id)) return true
  const isBannedSomewhere = hostingGroupIds(event).some(groupId => isBanned(database, groupId, id))
  return isBannedSomewhere && !isInHostingGroup(database, event, id)
}

/** Whether the event is open to the user as a member of one of the groups. */
const isOpenToMembersOf = (
  database: Database,
  event: EventRecord,
  id: string,
  groupIds = hostingGroupIds(event),
) =>
  isForRoles(event)
    ? hasEventRole(database, event, id) && isAdmitted(database, event.communityId ?? '', id)
    : groupIds.some(groupId => isAdmitted(database, groupId, id))

/** Groups that were invited to host an event list it before they accept. */
const isListedForMember = (database: Database, event: EventRecord, id: string) =>
  isOpenToMembersOf(database, event, id, [...hostingGroupIds(event), ...invitedGroupIds(event)])

/** RSVPs that give non-members access to the event. */
const guestAnswers: readonly (Going | undefined)[] = ['invited', 'maybe', 'yes']

/**
 * In events that only members can register for, the interest of a non-member remains from a former
 * membership.
 */
const isLeftoverInterest = (event: EventRecord, going: Going | undefined) =>
  going === 'maybe' &&
  !!event.communityId &&
  event.requiresCommunitySignUp !== false &&
  !isForRoles(event)

/**
 * Whether the user attended a past event for roles, but has left the group since. They no longer see what is
 * posted there.
 */
const hasLeftPastRoleEvent = (database: Database, event: EventRecord, id: string) =>
  isForRoles(event) &&
  hasEnded(event) &&
  database.read(`communityAlumni/${event.communityId}/${id}`) !== null

/** When a member leaves, handing over their events updates their own RSVP shortly afterwards. */
const handoverPeriod = MINUTE

/**
 * Whether the user has left the event's group since their last RSVP. When leaving, they are told that the
 * group sends them no more notifications. With a new RSVP they are a guest like any other.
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

/** Whether the user finds the event in their lists, sees who attends and can join its chat. */
export function isEventFor(database: Database, eventId: string, event: EventRecord, id: string) {
  if (isHost(database, event, id)) return true
  if (isBannedFromEvent(database, event, id)) return false
  if (isListedForMember(database, event, id)) return true
  // Applies to events for roles too, since only people who may invite to them can invite a non-member.
  const going = readAnswer(database, eventId, id)?.going
  return (
    guestAnswers.includes(going) &&
    !isLeftoverInterest(event, going) &&
    !hasLeftPastRoleEvent(database, event, id)
  )
}

/**
 * Whether the user is a host, a member for whom the event is open, or going. They see the photos of a group's
 * event and can give feedback. Being interested isn't enough.
 */
export function isMemberOrAttendee(
  database: Database,
  eventId: string,
  event: EventRecord,
  id: string,
) {
  if (isHost(database, event, id)) return true
  if (isBannedFromEvent(database, event, id)) return false
  return (
    isListedForMember(database, event, id) || readAnswer(database, eventId, id)?.going === 'yes'
  )
}

/** The hosting groups whose members the sender may notify. Leaves out those that have banned the sender. */
export const listGroupsNotBanning = (database: Database, event: EventRecord, senderId: string) =>
  hostingGroupIds(event).filter(groupId => !isBanned(database, groupId, senderId))

/**
 * Whether a mention in the event's chat may notify the user. Users who are only invited, or whose group is,
 * can't be mentioned.
 */
export function isMentionableInEvent(
  database: Database,
  eventId: string,
  event: EventRecord,
  {senderId, userId}: {senderId: string; userId: string},
) {
  if (!isEventFor(database, eventId, event, userId)) return false
  const answer = readAnswer(database, eventId, userId)
  const hasAgreed = answer?.hosting === true || isInterested(answer)
  return (
    hasAgreed ||
    isOpenToMembersOf(database, event, userId, listGroupsNotBanning(database, event, senderId))
  )
}

/**
 * Whether one user may register another: members of the hosting groups, people who are already invited or
 * registered, and, for personal events, people whom they know.
 */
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
    : sharesGroup(database, byUserId, userId)
}

/** Anyone with the link can see an event, unless it is a draft or limited to roles. */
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
  // Personal events have no group that could limit who sees the attendees.
  if (person.claims.admin === true) return true
  return (
    !event.communityId && !person.isAnonymous && !isBannedFromEvent(database, event, person.userId)
  )
}
