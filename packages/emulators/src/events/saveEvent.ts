import type {Database} from '../database/Database.ts'
import {newKey} from '../ids.ts'
import {findMember} from '../records/membership.ts'
import {memberFields, readSettings} from '../records/people.ts'
import type {World} from '../World.ts'
import {
  hostingGroupIds,
  hasSameFlyer,
  hostIds,
  invitedGroupIds,
  readAllEvents,
  readAnswer,
  readAttendance,
  readEvent,
  withoutFlyers,
} from './eventRecords.ts'
import type {Attendance, EventRecord} from './eventRecords.ts'
import {hasEventRole, isForRoles, canEditAllEvents} from './eventRights.ts'
import {listTypes} from './places.ts'
import {keepsPlace} from './prices.ts'

type Changes = Record<string, unknown>

/** What an answer repeats of the person. */
export const attendeeFields = (database: Database, userId: string) => {
  const {fullName, profilePhotoUrl} = memberFields(readSettings(database, userId))
  return {fullName, profilePhotoUrl}
}

/**
 * Moves the time by which the app tells that a list of drafts and invitations has changed, also when
 * something left it: it keeps such a list for a day. `place` is a group's profile or a person's settings.
 */
export function touchPendingEvents(database: Database, place: string): Changes {
  const path = `${place}/latestPendingEventTimestamp`
  return {[path]: Math.max(Date.now(), (database.read<number>(path) ?? 0) + 1)}
}

/** Their members find their invitations to it in the group's tab. */
export const touchPendingEventsOfGroups = (database: Database, event: EventRecord): Changes =>
  Object.assign(
    {},
    ...hostingGroupIds(event).map(groupId =>
      touchPendingEvents(database, `communityProfiles/${groupId}`),
    ),
  )

/** How an event concerns each group. */
const groupsOf = (event: EventRecord | null) => {
  const isDraft = event?.isDraft === true
  return {
    drafting: event && isDraft && event.communityId ? [event.communityId] : [],
    holding: event && !isDraft ? hostingGroupIds(event) : [],
    invited: event && !isDraft ? invitedGroupIds(event) : [],
  }
}

function describeGroupChanges(
  database: Database,
  eventId: string,
  before: EventRecord | null,
  event: EventRecord | null,
) {
  const now = Date.now()
  const old = groupsOf(before)
  const current = groupsOf(event)
  const changes: Changes = {}
  for (const groupId of new Set([old, current].flatMap(groups => Object.values(groups).flat()))) {
    const isHolding = current.holding.includes(groupId)
    const isDrafting = current.drafting.includes(groupId)
    const isInvited = current.invited.includes(groupId)
    const wasPending = old.drafting.includes(groupId) || old.invited.includes(groupId)
    changes[`communityDraftEvents/${groupId}/${eventId}`] = isDrafting || null
    changes[`communityCollabInvites/${groupId}/${eventId}`] = isInvited || null
    if (wasPending || isDrafting || isInvited) {
      Object.assign(changes, touchPendingEvents(database, `communityProfiles/${groupId}`))
    }
    const listed = `communityEvents/${groupId}/${eventId}`
    // Every member reads this list, so it leaves out what is for some roles only.
    if (event && isHolding && !isForRoles(event)) {
      changes[`${listed}/eventName`] = event.name ?? ''
      changes[`${listed}/timestampEventEnd`] = event.timestampEnd ?? 0
      changes[`${listed}/timestampEventStart`] = event.timestamp ?? 0
    } else changes[listed] = null
    const wasHolding = old.holding.includes(groupId)
    if (event && (wasHolding || isHolding)) {
      // Open lists of events ask again when this moves.
      changes[`communityProfiles/${groupId}/latestEventCreationTimestamp`] = now
    }
    if (!event && wasHolding) {
      changes[`deletions/communityScoped/${groupId}/${newKey()}`] = {
        eventId,
        timestamp: now,
        type: 'EVENT',
      }
    }
  }
  return changes
}

const findFreeTypeId = (event: EventRecord) =>
  listTypes(event).find(
    ({closed, goingStatus, priceInCents}) =>
      goingStatus === 'yes' && !closed && !(priceInCents ?? event.priceInCents),
  )?.id

/**
 * Hosts take part from the beginning; whoever no longer hosts stays as a guest, but not without a ticket
 * where everybody else pays for one.
 */
function describeHostChanges(
  database: Database,
  eventId: string,
  before: EventRecord | null,
  event: EventRecord,
) {
  const now = Date.now()
  const hosts = hostIds(event)
  const freeTypeId = findFreeTypeId(event)
  const changes: Changes = {}
  for (const userId of new Set([...hostIds(before ?? {}), ...hosts])) {
    const isHost = hosts.includes(userId)
    const known = readAnswer(database, eventId, userId)
    if (Boolean(known?.hosting) === isHost) continue
    // Whoever had said as a host that they don't come is no guest afterwards.
    if (!isHost && known?.going === '') {
      changes[`eventAttendance/v2/${eventId}/${userId}`] = null
      continue
    }
    const registrationTypeId = known?.registrationTypeId ?? (isHost ? undefined : freeTypeId)
    if (!isHost && !registrationTypeId) {
      changes[`eventAttendance/v2/${eventId}/${userId}`] = null
      continue
    }
    const answer: Attendance = {
      ...known,
      ...attendeeFields(database, userId),
      going: isHost ? 'yes' : known?.going,
      hosting: isHost || undefined,
      lastUpdatedAt: now,
      registrationTypeId,
      // Hosts take no place: a former one lines up behind those who have theirs.
      timestampLastModified: (isHost && known?.timestampLastModified) || now,
      wasInvited: true,
    }
    changes[`eventAttendance/v2/${eventId}/${userId}`] = answer
  }
  return changes
}

/**
 * An interest, and being asked while all members could come, end where an event is for some roles from now
 * on. Places stay, and so do people from outside whom somebody has asked by name.
 */
function describeRemovedOutsiders(
  database: Database,
  eventId: string,
  before: EventRecord | null,
  event: EventRecord,
) {
  const {communityId = ''} = event
  if (!before || !isForRoles(event)) return {}
  const wasOpen = !isForRoles(before)
  const isOver = ([userId, answer]: [string, Attendance]) => {
    const {going, wasInvited} = answer
    if (going !== 'maybe' && (going !== 'invited' || !wasOpen)) return false
    if (!wasOpen && !hasEventRole(database, before, userId)) return false
    if (wasInvited && !findMember(database, communityId, userId)) return false
    if (hostIds(event).includes(userId) || canEditAllEvents(database, communityId, userId))
      return false
    return !hasEventRole(database, event, userId) && !keepsPlace(database, event, {answer, userId})
  }
  return Object.fromEntries(
    Object.entries(readAttendance(database, eventId))
      .filter(isOver)
      .map(([userId]) => [`eventAttendance/v2/${eventId}/${userId}`, null]),
  )
}

/** Earlier versions left everybody in who had been interested; of the invitations nobody knows the time. */
export function removeOutsidersFromRoleEvents({database}: World) {
  for (const {event, eventId} of readAllEvents(database)) {
    const before = {...event, roleIds: undefined}
    const lost = Object.keys(describeRemovedOutsiders(database, eventId, before, event)).filter(
      path => {
        const {going, wasInvited} = database.read<Attendance>(path) ?? {}
        return going === 'maybe' && !wasInvited
      },
    )
    if (lost.length > 0) database.write(Object.fromEntries(lost.map(path => [path, null])))
  }
}

/** Those outside of groups who find the event among what waits for them. */
const listPeopleWithPendingEvent = (
  database: Database,
  eventId: string,
  event: EventRecord | null,
) => {
  if (!event) return []
  if (event.isDraft) return event.communityId ? [] : hostIds(event)
  return Object.entries(readAttendance(database, eventId))
    .filter(([, {going}]) => going === 'invited')
    .map(([userId]) => userId)
}

/** Stores an event, or removes it, together with all that follows from it, in one step with `changes`. */
export function saveEvent(
  database: Database,
  eventId: string,
  event: EventRecord | null,
  changes: Changes = {},
) {
  const before = readEvent(database, eventId)
  const isFlyerOld = before?.name !== event?.name || before?.image !== event?.image
  const people = new Set(
    [before, event].flatMap(it => listPeopleWithPendingEvent(database, eventId, it)),
  )
  const marks = [
    ...Array.from(people, userId => touchPendingEvents(database, `userSettings/${userId}`)),
    ...[before, event].map(it => it && people.size > 0 && touchPendingEventsOfGroups(database, it)),
  ]
  database.write({
    ...changes,
    ...describeGroupChanges(database, eventId, before, event),
    ...Object.assign({}, ...marks),
    ...(event && !event.isDraft && describeHostChanges(database, eventId, before, event)),
    ...(event && !event.isDraft && describeRemovedOutsiders(database, eventId, before, event)),
    ...(!event && {[`eventAttendance/v2/${eventId}`]: null}),
    [`events/v2/${eventId}`]: event && {
      ...event,
      // Drawn again when somebody wants to share it.
      ...(!hasSameFlyer(before, event) && {promotionMediaStatus: undefined}),
      ...(isFlyerOld && withoutFlyers),
      eventId,
      schemaVersion: 2,
    },
  })
}
