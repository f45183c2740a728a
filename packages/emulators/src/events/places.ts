import {generalRegistrationOpensAt} from '../../../components/src/model/events/rules/generalRegistrationOpensAt.ts'
import type {Database} from '../database/Database.ts'
import {hasRole, readRoles} from '../records/membership.ts'
import {hostIds, readAnswer, readAttendance} from './eventRecords.ts'
import type {Attendance, EventRecord, Going, RegistrationType} from './eventRecords.ts'

export type ListedType = RegistrationType & {goingStatus: Going; id: string}

export const partySize = ({guests = {}}: Attendance) => 1 + Object.keys(guests).length

/** Places that are reserved while a party pays. */
type Reservation = {cardId?: string; expiresAt: number; registrationTypeId: string; size: number}

export const reservationsPath = (eventId: string) => `eventReservations/${eventId}`

export const readReservations = (database: Database, eventId: string) =>
  database.read<Record<string, Record<string, Reservation>>>(reservationsPath(eventId)) ?? {}

/** The user's reservations that have not expired. */
export const listActiveReservations = (database: Database, eventId: string, userId: string) =>
  Object.values(readReservations(database, eventId)[userId] ?? {}).filter(
    ({expiresAt}) => expiresAt > Date.now(),
  )

/** Counts the places of a ticket type that other people have registered for or reserved. */
const countTaken = (database: Database, eventId: string, typeId: string, exceptUserId = '') => {
  const places: Record<string, number> = {}
  const take = (userId: string, size: number) => {
    if (userId !== exceptUserId) places[userId] = Math.max(places[userId] ?? 0, size)
  }
  for (const [userId, answer] of Object.entries(readAttendance(database, eventId))) {
    if (answer.going === 'yes' && answer.registrationTypeId === typeId) {
      take(userId, partySize(answer))
    }
  }
  for (const [userId, reservations] of Object.entries(readReservations(database, eventId))) {
    for (const {expiresAt, registrationTypeId, size} of Object.values(reservations)) {
      if (registrationTypeId === typeId && expiresAt > Date.now()) take(userId, size)
    }
  }
  return Object.values(places).reduce((sum, size) => sum + size, 0)
}

/** How many places of a ticket type the user's party can have in total. Undefined without a limit. */
export const countFreePlaces = (
  database: Database,
  eventId: string,
  {cap, id}: ListedType,
  userId: string,
) => (cap ? Math.max(0, cap - countTaken(database, eventId, id, userId)) : undefined)

/** Lists all options to respond to an event, in the order in which they are shown. */
export function listTypes(event: EventRecord): ListedType[] {
  const tickets = Object.entries(event.registrationTypes ?? {})
    .map(([id, type]): ListedType => ({...type, goingStatus: 'yes', id}))
    .sort((left, right) => (left.order ?? 0) - (right.order ?? 0))
  const {currency, priceInCents} = event
  return [
    // Events without ticket types have one implicit type.
    ...(tickets.length > 0
      ? tickets
      : [{currency, goingStatus: 'yes', id: 'going', priceInCents} as const]),
    ...(event.canRegisterInterested === false
      ? []
      : [{goingStatus: 'maybe', id: 'interested'} as const]),
    ...(event.canRegisterNotGoing ? [{goingStatus: 'no', id: 'not-going'} as const] : []),
  ]
}

/** Lists the options for a user. Closed and full types are included only if the user has them already. */
export function offeredTypes(database: Database, eventId: string, event: EventRecord, id: string) {
  const {going, registrationTypeId} = readAnswer(database, eventId, id) ?? {}
  return listTypes(event).filter(
    type =>
      (type.id === registrationTypeId && type.goingStatus === going) ||
      (!type.closed && countFreePlaces(database, eventId, type, id) !== 0),
  )
}

/** Lists the ticket types that a user could choose if they had places left. */
export function listFullTypes(database: Database, eventId: string, event: EventRecord, id: string) {
  const offered = offeredTypes(database, eventId, event, id).map(type => type.id)
  return listTypes(event).filter(type => !type.closed && !offered.includes(type.id))
}

/** The parties that need places, in the order of registration. Hosts need none. */
const listParties = (event: EventRecord, attendance: Record<string, Attendance>) => {
  const hosts = hostIds(event)
  return Object.entries(attendance)
    .filter(([userId, {going}]) => going === 'yes' && !hosts.includes(userId))
    .map(([userId, answer]) => ({
      since: answer.timestampLastModified ?? 0,
      size: partySize(answer),
      userId,
    }))
    .sort((one, other) => one.since - other.since || (one.userId < other.userId ? -1 : 1))
}

/** The ids of users whose parties are on the waitlist, in order. */
export function listWaiting(event: EventRecord, attendance: Record<string, Attendance>) {
  const places = event.attendanceCapacity ?? Infinity
  // Returns early: this runs for each guest of large events, most of which have no limit.
  if (places === Infinity) return []
  const parties = listParties(event, attendance)
  let taken = 0
  const firstWaiting = parties.findIndex(({size}) => (taken += size) > places)
  return firstWaiting < 0 ? [] : parties.slice(firstWaiting).map(({userId}) => userId)
}

/**
 * The users who are shown on the waitlist. Checked-in people are not shown there, but are charged only if
 * they get a place.
 */
export const listShownAsWaiting = (event: EventRecord, attendance: Record<string, Attendance>) =>
  listWaiting(event, attendance).filter(userId => !attendance[userId]?.checkedIn)

/** Counts the people who come, including guests, as shown on the event's page. */
export function countAttendees(event: EventRecord, attendance: Record<string, Attendance>) {
  const waiting = new Set(listShownAsWaiting(event, attendance))
  return listParties(event, attendance)
    .filter(({userId}) => !waiting.has(userId))
    .reduce((sum, {size}) => sum + size, 0)
}

/**
 * The free places and the length of the waitlist as they would be without the user's own party. Returns
 * numbers only, since not everybody may see who attends.
 */
export function countQueue(database: Database, eventId: string, event: EventRecord, id: string) {
  const places = event.attendanceCapacity
  if (typeof places !== 'number') return undefined
  const {[id]: _, ...others} = readAttendance(database, eventId)
  const taken = listParties(event, others).reduce((sum, {size}) => sum + size, 0)
  return {
    placesLeft: Math.max(0, places - taken),
    waiting: listShownAsWaiting(event, others).length,
  }
}

/** Whether registration is currently limited to members with priority access, and the user has none. */
export function isReserved(database: Database, event: EventRecord, userId: string) {
  const {communityId, priorityAccess} = event
  if (!communityId || !priorityAccess?.enabled || Date.now() >= generalRegistrationOpensAt(event))
    return false
  return !readRoles(database, communityId).some(
    ({benefits, id}) => benefits?.eventPriorityAccess && hasRole(database, communityId, id, userId),
  )
}
