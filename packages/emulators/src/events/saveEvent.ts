import type {Database} from '../database/Database.ts'
import {newKey} from '../ids.ts'
import {findMember} from '../records/membership.ts'
import {memberFields, readSettings} from '../records/people.ts'
import type {World} from '../World.ts'
import {
  collabInvitesList,
  hostingGroupIds,
  hasSameFlyer,
  hostIds,
  invitedGroupIds,
  readAllEvents,
  readAnswer,
  readAttendance,
  readEvent,
  splitCollaborators,
  walkInsPath,
  wasAddedBy,
  withoutFlyers,
} from './eventRecords.ts'
import type {Attendance, Collaborators, EventRecord} from './eventRecords.ts'
import {hasEventRole, isForRoles, canEditAllEvents} from './eventRights.ts'
import {listTypes} from './places.ts'
import {keepsPlace} from './prices.ts'

type Changes = Record<string, unknown>

/** The copy of the user's data that an RSVP contains. */
export const attendeeFields = (database: Database, userId: string) => {
  const {fullName, profilePhotoUrl} = memberFields(readSettings(database, userId))
  return {fullName, profilePhotoUrl}
}

/**
 * Returns the change that makes clients reload a list of drafts and invitations, which they cache for a day.
 * `recordPath` is a group's profile or a user's settings.
 */
export function buildPendingEventsTimestamp(database: Database, recordPath: string): Changes {
  const path = `${recordPath}/latestPendingEventTimestamp`
  return {[path]: Math.max(Date.now(), (database.read<number>(path) ?? 0) + 1)}
}

/** Does the same for the hosting groups, whose tabs list their members' invitations to the event. */
export const buildPendingEventsTimestampsOfGroups = (
  database: Database,
  event: EventRecord,
): Changes =>
  Object.assign(
    {},
    ...hostingGroupIds(event).map(groupId =>
      buildPendingEventsTimestamp(database, `communityProfiles/${groupId}`),
    ),
  )

/** The groups that list the event as a draft, host it, or were invited to host it. */
const groupsOf = (event: EventRecord | null) => {
  const isDraft = event?.isDraft === true
  return {
    drafting: event && isDraft && event.communityId ? [event.communityId] : [],
    hosting: event && !isDraft ? hostingGroupIds(event) : [],
    invited: event && !isDraft ? invitedGroupIds(event) : [],
  }
}

function buildGroupChanges(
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
    const isHosting = current.hosting.includes(groupId)
    const isDrafting = current.drafting.includes(groupId)
    const isInvited = current.invited.includes(groupId)
    const wasPending = old.drafting.includes(groupId) || old.invited.includes(groupId)
    changes[`communityDraftEvents/${groupId}/${eventId}`] = isDrafting || null
    changes[`communityCollabInvites/${groupId}/${eventId}`] = isInvited || null
    if (wasPending || isDrafting || isInvited) {
      Object.assign(changes, buildPendingEventsTimestamp(database, `communityProfiles/${groupId}`))
    }
    const listed = `communityEvents/${groupId}/${eventId}`
    // Every member can read this list, so events for roles are left out.
    if (event && isHosting && !isForRoles(event)) {
      changes[`${listed}/eventName`] = event.name ?? ''
      changes[`${listed}/timestampEventEnd`] = event.timestampEnd ?? 0
      changes[`${listed}/timestampEventStart`] = event.timestamp ?? 0
    } else changes[listed] = null
    const wasHosting = old.hosting.includes(groupId)
    if (event && (wasHosting || isHosting)) {
      // Clients reload their event lists when this timestamp changes.
      changes[`communityProfiles/${groupId}/latestEventCreationTimestamp`] = now
    }
    if (!event && wasHosting) {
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
 * Returns the changes that register new hosts. Former hosts stay registered as guests, unless every ticket
 * costs money.
 */
function buildHostChanges(
  database: Database,
  eventId: string,
  before: EventRecord | null,
  event: EventRecord,
) {
  const now = Date.now()
  const hosts = hostIds(event)
  const types = listTypes(event)
  const freeTypeId = findFreeTypeId(event)
  const changes: Changes = {}
  for (const userId of new Set([...hostIds(before ?? {}), ...hosts])) {
    const isHost = hosts.includes(userId)
    const current = readAnswer(database, eventId, userId)
    if (Boolean(current?.hosting) === isHost) continue
    // Hosts who had declined are removed from the list.
    if (!isHost && current?.going === '') {
      changes[`eventAttendance/v2/${eventId}/${userId}`] = null
      continue
    }
    // Hosts who were only interested before, or had declined, have no ticket to keep.
    const going = isHost ? 'yes' : current?.going
    const type = types.find(
      ({goingStatus, id}) => goingStatus === going && id === current?.registrationTypeId,
    )
    const registrationTypeId = type?.id ?? (isHost ? undefined : freeTypeId)
    if (!isHost && !registrationTypeId) {
      changes[`eventAttendance/v2/${eventId}/${userId}`] = null
      continue
    }
    const answer: Attendance = {
      ...current,
      ...attendeeFields(database, userId),
      going,
      hosting: isHost || undefined,
      lastUpdatedAt: now,
      registrationTypeId,
      // Hosts need no place, so former hosts join the end of the waitlist.
      timestampLastModified: (isHost && current?.timestampLastModified) || now,
      wasAdded: (isHost && wasAddedBy(event.ownerId, userId, current)) || current?.wasAdded,
      wasInvited: true,
    }
    changes[`eventAttendance/v2/${eventId}/${userId}`] = answer
  }
  return changes
}

/**
 * When an event becomes limited to roles, returns the changes that remove users without these roles:
 * interested users, and members who were invited while the event was open to all members. Registered users
 * and invited non-members stay.
 */
function buildOutsiderRemovals(
  database: Database,
  eventId: string,
  before: EventRecord | null,
  event: EventRecord,
) {
  const {communityId = ''} = event
  if (!before || !isForRoles(event)) return {}
  const wasOpen = !isForRoles(before)
  const isRemoved = ([userId, answer]: [string, Attendance]) => {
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
      .filter(isRemoved)
      .map(([userId]) => [`eventAttendance/v2/${eventId}/${userId}`, null]),
  )
}

/**
 * Migration: earlier versions kept interested people when an event was limited to roles. Invitations stay,
 * since it is not known whether they were sent before or after that.
 */
export function removeOutsidersFromRoleEvents({database}: World) {
  for (const {event, eventId} of readAllEvents(database)) {
    const before = {...event, roleIds: undefined}
    const removedPaths = Object.keys(
      buildOutsiderRemovals(database, eventId, before, event),
    ).filter(path => {
      const {going, wasInvited} = database.read<Attendance>(path) ?? {}
      return going === 'maybe' && !wasInvited
    })
    if (removedPaths.length > 0)
      database.write(Object.fromEntries(removedPaths.map(path => [path, null])))
  }
}

/** Migration: earlier versions stored groups that had not accepted in the event's record. */
export function separateCollabInvites({database}: World) {
  for (const eventId of Object.keys(database.read<object>('events/v2') ?? {})) {
    const path = `events/v2/${eventId}/collaborators`
    const stored = database.read<Collaborators>(path) ?? {}
    if (Object.values(stored).every(({status}) => status === 'accepted')) continue
    const {accepted, invited} = splitCollaborators(readEvent(database, eventId) ?? {})
    database.write({[`${collabInvitesList}/${eventId}`]: invited, [path]: accepted})
  }
}

/** The users who see the event in their own list of drafts and invitations. */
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

/** Stores or deletes an event with all records that depend on it, in one write with `changes`. */
export function saveEvent(
  database: Database,
  eventId: string,
  event: EventRecord | null,
  changes: Changes = {},
) {
  const before = readEvent(database, eventId)
  const {accepted, invited} = splitCollaborators(event ?? {})
  const hasNewNameOrCover = before?.name !== event?.name || before?.image !== event?.image
  const people = new Set(
    [before, event].flatMap(it => listPeopleWithPendingEvent(database, eventId, it)),
  )
  const pendingEventsChanges = [
    ...Array.from(people, userId =>
      buildPendingEventsTimestamp(database, `userSettings/${userId}`),
    ),
    ...[before, event].map(
      it => it && people.size > 0 && buildPendingEventsTimestampsOfGroups(database, it),
    ),
  ]
  database.write({
    ...changes,
    ...buildGroupChanges(database, eventId, before, event),
    ...Object.assign({}, ...pendingEventsChanges),
    ...(event && !event.isDraft && buildHostChanges(database, eventId, before, event)),
    ...(event && !event.isDraft && buildOutsiderRemovals(database, eventId, before, event)),
    ...(!event && {[`eventAttendance/v2/${eventId}`]: null, [walkInsPath(eventId)]: null}),
    [`${collabInvitesList}/${eventId}`]: invited,
    [`events/v2/${eventId}`]: event && {
      ...event,
      collaborators: accepted,
      // The next request for a flyer draws a new one.
      ...(!hasSameFlyer(before, event) && {promotionMediaStatus: undefined}),
      // The old flyers stay until then, unless they show another name or cover.
      ...(hasNewNameOrCover && withoutFlyers),
      eventId,
      // Makes clients reload the event when only an invitation of a group has changed.
      savedAt: Date.now(),
      schemaVersion: 2,
    },
  })
}
