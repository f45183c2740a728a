import {createHash} from 'node:crypto'
import {getListPart} from '../../../../components/src/model/events/eventListParts.ts'
import {ZorviLinks} from '../../../../components/src/model/navigation/links/ZorviLinks.ts'
import {
  hasEnded,
  hostingGroupIds,
  hostIds,
  invitedGroupIds,
  isHostedBy,
  isInterested,
  readAllEvents,
  readAnswer,
  readAttendance,
} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {
  canEditEvent,
  hideCollabInvites,
  isEventFor,
  isForRoles,
  isBannedFromEvent,
} from '../../events/eventRights.ts'
import {
  countAttendees,
  countFreePlaces,
  countQueue,
  listFullTypes,
  listTypes,
  offeredTypes,
} from '../../events/places.ts'
import {readGroup} from '../../records/groups.ts'
import {findMember, isLeader} from '../../records/membership.ts'
import {displayName, memberFields, readSettings} from '../../records/people.ts'
import {readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireExistingGroup, requireMember} from '../groups/requireGroup.ts'
import {requireEvent} from './requireEvent.ts'

type Found = {event: EventRecord; eventId: string}

const byStart = (left: Found, right: Found) =>
  (left.event.timestamp ?? 0) - (right.event.timestamp ?? 0)

/** The event as the caller may see it. */
const toRecord = ({person, world}: Call, {event, eventId}: Found) => ({
  ...hideCollabInvites(world.database, event, person),
  eventId,
})

const readTime = (payload: Payload, field: string, otherwise: number) =>
  typeof payload[field] === 'number' ? payload[field] : otherwise

/** Omits the parts of the list that the caller has in their current version. */
function omitUnchangedParts(payload: Payload, events: EventRecord[]) {
  const versions = Object.fromEntries(
    [...Map.groupBy(events, getListPart)].map(([part, inPart]) => [
      part,
      createHash('sha256').update(JSON.stringify(inPart)).digest('base64').slice(0, 12),
    ]),
  )
  const cachedVersions: Record<string, unknown> = Object(payload.versions)
  const isInChangedPart = (event: EventRecord) => {
    const part = getListPart(event)
    return cachedVersions[part] !== versions[part]
  }
  return {events: events.filter(isInChangedPart), versions}
}

/** A group's events that the caller can see. Both time limits are inclusive. */
function listGroupEvents(payload: Payload, call: Call) {
  const {groupId, person} = requireMember(payload, call)
  const {database} = call.world
  const from = readTime(payload, 'startTimestamp', -Infinity)
  const to = readTime(payload, 'endTimestamp', Infinity)
  const batchSize = readTime(payload, 'batchSize', Infinity)
  return (
    readAllEvents(database)
      .filter(({event: {timestamp = 0}}) => timestamp >= from && timestamp <= to)
      .filter(({event}) => !event.isDraft && hostingGroupIds(event).includes(groupId))
      .filter(
        ({event, eventId}) =>
          !isForRoles(event) || isEventFor(database, eventId, event, person.userId),
      )
      .sort(byStart)
      // Slices after filtering: the app stops paging when it gets a short batch.
      .slice(-batchSize)
      .map(found => toRecord(call, found))
  )
}

type Invite = {eventId?: string}

const findInviteId = ({database}: Call['world'], userId: string, eventId: string) =>
  Object.keys(
    database.read<Record<string, true>>(`userSettings/${userId}/personalInviteIds`) ?? {},
  ).find(id => database.read<Invite>(`invites/personal/${id}`)?.eventId === eventId)

/** Drafts that the caller can edit, and events that they are invited to. */
function listPending(call: Call, isIncluded: (event: EventRecord) => boolean) {
  const person = requirePerson(call)
  const {database} = call.world
  return readAllEvents(database)
    .toSorted(byStart)
    .flatMap(found => {
      const {event, eventId} = found
      const isOver = hasEnded(event)
      const item = (type: 'collab' | 'draft' | 'invite') => ({event: toRecord(call, found), type})
      if (event.isDraft) {
        return isIncluded(event) && canEditEvent(database, event, person) ? [item('draft')] : []
      }
      if (event.canceled || isOver) return []
      const isInvited =
        readAnswer(database, eventId, person.userId)?.going === 'invited' &&
        isEventFor(database, eventId, event, person.userId)
      if (!isInvited || !isIncluded(event)) return []
      return [{...item('invite'), inviteId: findInviteId(call.world, person.userId, eventId)}]
    })
}

function listPendingInGroup(payload: Payload, call: Call) {
  const {groupId, person} = requireMember(payload, call)
  const {database} = call.world
  const requests = isLeader(database, groupId, person)
    ? readAllEvents(database)
        .filter(({event}) => !event.isDraft && !event.canceled && !hasEnded(event))
        .filter(({event}) => invitedGroupIds(event).includes(groupId))
        .sort(byStart)
        .map(found => ({event: toRecord(call, found), type: 'collab'}))
    : []
  const isPending = (event: EventRecord) =>
    event.isDraft ? event.communityId === groupId : hostingGroupIds(event).includes(groupId)
  return [...requests, ...listPending(call, isPending)]
}

/** Sections of an event's attendance list, with titles in the caller's language. */
function listSections(event: EventRecord, call: Call) {
  const isJapanese = readText(call.app, 'locale').startsWith('ja')
  const translate = (english: string, japanese: string) => (isJapanese ? japanese : english)
  const tickets = listTypes(event).filter(({goingStatus}) => goingStatus === 'yes')
  const going = translate('Going', '参加')
  const section = (id: string, goingStatus: string, name: string, more = {}) => ({
    expanded: goingStatus === 'yes',
    goingStatus,
    id,
    name,
    ...more,
  })
  return [
    ...(tickets.length > 1
      ? tickets.map(({id, name}) => section(id, 'yes', name || going, {registrationTypeId: id}))
      : [section('going', 'yes', going, {registrationTypeId: 'going'})]),
    ...(typeof event.attendanceCapacity === 'number'
      ? [section('waitlist', 'yes', translate('Waitlist', 'キャンセル待ち'))]
      : []),
    section('interested', 'maybe', translate('Interested', '興味あり')),
    section('invited', 'invited', translate('Invited', '招待中')),
    section('not-going', 'no', translate('Not going', '不参加')),
  ]
}

export const eventListFunctions = {
  'events-fetchCommunityEvents': listGroupEvents,
  'events-fetchPendingCommunityEvents': (payload, call) => ({
    pendingEvents: listPendingInGroup(payload, call),
  }),
} satisfies Callables

export const eventFetchTypes = {
  communityEvents: (payload, call) => omitUnchangedParts(payload, listGroupEvents(payload, call)),

  event: (payload, call) => {
    const {event, eventId} = requireEvent(payload, call)
    return {event: toRecord(call, {event, eventId}), eventAttendance: listSections(event, call)}
  },

  eventRegistrationTypes: (payload, call) => {
    const {event, eventId} = requireEvent(payload, call)
    const {
      person,
      world: {database},
    } = call
    const userId = person?.userId ?? ''
    const isEditor = canEditEvent(database, event, person)
    const types = isEditor ? listTypes(event) : offeredTypes(database, eventId, event, userId)
    return {
      // Separate from the types that the user can choose, because older apps offer all of those.
      fullTypes: isEditor ? [] : listFullTypes(database, eventId, event, userId),
      isShutOut: userId !== '' && isBannedFromEvent(database, event, userId),
      queue: countQueue(database, eventId, event, userId),
      registrationTypes: types.map(type => ({
        ...type,
        placesLeft: countFreePlaces(database, eventId, type, userId),
      })),
    }
  },

  /** The events on a group's public page. */
  groupPage: (payload, call) => {
    const {groupId} = requireExistingGroup(payload, call)
    const {database} = call.world
    const userId = call.person?.userId ?? ''
    const isPublic = (event: EventRecord) =>
      event.isVisibleToPublic &&
      !isForRoles(event) &&
      [groupId, event.communityId ?? ''].every(id => !readGroup(database, id)?.isPrivate)
    return {
      events: readAllEvents(database)
        .filter(({event}) => !event.isDraft && !event.canceled && !hasEnded(event))
        .filter(({event}) => hostingGroupIds(event).includes(groupId))
        .filter(
          ({event, eventId}) => isPublic(event) || isEventFor(database, eventId, event, userId),
        )
        .sort(byStart)
        .slice(0, 10)
        .map(({event, eventId}) => {
          const host = readSettings(database, hostIds(event)[0] ?? event.ownerId ?? '')
          return {
            deepLink: ZorviLinks.Event_Details(groupId, eventId),
            host: {image: memberFields(host).profilePhotoUrl, name: displayName(host)},
            id: eventId,
            image: event.image,
            name: event.name,
            rsvpCount: countAttendees(event, readAttendance(database, eventId)),
            timestamp: event.timestamp,
          }
        }),
    }
  },

  myEvents: (payload, call) => {
    const person = requirePerson(call)
    const {database} = call.world
    const isPast = readText(payload, 'filter') === 'past'
    const ownEvents = readAllEvents(database)
      .filter(({event}) => !event.isDraft && hasEnded(event) === isPast)
      .filter(({event, eventId}) => {
        const answer = readAnswer(database, eventId, person.userId)
        const takesPart = answer?.hosting || isInterested(answer)
        // Otherwise, its creator couldn't find it again.
        const hasNoHosts = !event.communityId && hostIds(event).length === 0
        const isListed = takesPart || (hasNoHosts && event.ownerId === person.userId)
        return isListed && isEventFor(database, eventId, event, person.userId)
      })
      .sort(byStart)
      .map(found => toRecord(call, found))
    const {events, versions} = omitUnchangedParts(payload, isPast ? ownEvents.reverse() : ownEvents)
    return {myEvents: events, versions}
  },

  /** Pending events outside the user's groups: their own drafts, and invitations as a guest. */
  standalonePendingEvents: (_payload, call) => {
    const {userId} = requirePerson(call)
    const isMember = (groupId: string) => findMember(call.world.database, groupId, userId) !== null
    return {
      pendingEvents: listPending(call, event =>
        event.isDraft
          ? !event.communityId && isHostedBy(event, userId)
          : !hostingGroupIds(event).some(isMember),
      ),
    }
  },
} satisfies Callables
