import {generalRegistrationOpensAt} from '../../../components/src/model/events/rules/generalRegistrationOpensAt.ts'
import type {Database} from '../database/Database.ts'
import {readRoleMemberIds, readRoles} from '../records/membership.ts'
import {hostIds, readAnswer, readAttendance} from './eventRecords.ts'
import type {Attendance, EventRecord, Going, RegistrationType} from './eventRecords.ts'

export type ListedType = RegistrationType & {goingStatus: Going; id: string}

export const partySize = ({guests = {}}: Attendance) => 1 + Object.keys(guests).length

/** Places that are kept while their party pays. */
type Reservation = {cardId?: string; expiresAt: number; registrationTypeId: string; size: number}

export const reservationsPath = (eventId: string) => `eventReservations/${eventId}`

export const readReservations = (database: Database, eventId: string) =>
  database.read<Record<string, Record<string, Reservation>>>(reservationsPath(eventId)) ?? {}

/** What one person keeps at the moment. */
export const listActiveReservations = (database: Database, eventId: string, userId: string) =>
  Object.values(readReservations(database, eventId)[userId] ?? {}).filter(
    ({expiresAt}) => expiresAt > Date.now(),
  )

/** The places of a type that others hold, be it by their answer or while they pay. */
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

/** How many more people a type takes beside one person's own party; nothing without a limit. */
export const countFreePlaces = (
  database: Database,
  eventId: string,
  {cap, id}: ListedType,
  userId: string,
) => (cap ? Math.max(0, cap - countTaken(database, eventId, id, userId)) : undefined)

/** Every answer that an event knows, in the order to offer them. */
export function listTypes(event: EventRecord): ListedType[] {
  const tickets = Object.entries(event.registrationTypes ?? {})
    .map(([id, type]): ListedType => ({...type, goingStatus: 'yes', id}))
    .sort((left, right) => (left.order ?? 0) - (right.order ?? 0))
  const {currency, priceInCents} = event
  return [
    // An event with one price, or none, still has one way to come.
    ...(tickets.length > 0
      ? tickets
      : [{currency, goingStatus: 'yes', id: 'going', priceInCents} as const]),
    ...(event.canRegisterInterested === false
      ? []
      : [{goingStatus: 'maybe', id: 'interested'} as const]),
    ...(event.canRegisterNotGoing ? [{goingStatus: 'no', id: 'not-going'} as const] : []),
  ]
}

/** What one person can choose: closed and full types only when they hold one already. */
export function offeredTypes(database: Database, eventId: string, event: EventRecord, id: string) {
  const {going, registrationTypeId} = readAnswer(database, eventId, id) ?? {}
  return listTypes(event).filter(
    type =>
      (type.id === registrationTypeId && type.goingStatus === going) ||
      (!type.closed && countFreePlaces(database, eventId, type, id) !== 0),
  )
}

/** Whether a larger party, or a new one, still fits into its type. */
export function hasRoom(
  database: Database,
  eventId: string,
  type: ListedType,
  answer: Attendance,
  userId: string,
) {
  return partySize(answer) <= (countFreePlaces(database, eventId, type, userId) ?? Infinity)
}

/** The parties that take places, in the order in which they are served. Hosts take none. */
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

/** The parties that wait for a place, in the order in which they will be served. */
export function listWaiting(event: EventRecord, attendance: Record<string, Attendance>) {
  const places = event.attendanceCapacity ?? Infinity
  // Asked for each guest of a large event, which seldom has a limit.
  if (places === Infinity) return []
  const parties = listParties(event, attendance)
  let taken = 0
  const firstWaiting = parties.findIndex(({size}) => (taken += size) > places)
  return firstWaiting < 0 ? [] : parties.slice(firstWaiting).map(({userId}) => userId)
}

/** Those who are shown as waiting: whoever was let in is there, though their money follows the queue. */
export const listShownAsWaiting = (event: EventRecord, attendance: Record<string, Attendance>) =>
  listWaiting(event, attendance).filter(userId => !attendance[userId]?.checkedIn)

/** How many people come, with their guests, as the event's own page counts them. */
export function countAttendees(event: EventRecord, attendance: Record<string, Attendance>) {
  const waiting = new Set(listShownAsWaiting(event, attendance))
  return listParties(event, attendance)
    .filter(({userId}) => !waiting.has(userId))
    .reduce((sum, {size}) => sum + size, 0)
}

/** What one person would find among all others: numbers alone, since not everybody may see who comes. */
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

/** For some days only members with the right role may take a place. */
export function isReserved(database: Database, event: EventRecord, userId: string) {
  const {communityId, priorityAccess} = event
  if (!communityId || !priorityAccess?.enabled || Date.now() >= generalRegistrationOpensAt(event))
    return false
  return !readRoles(database, communityId).some(
    ({benefits, id}) =>
      benefits?.eventPriorityAccess &&
      readRoleMemberIds(database, communityId, id).includes(userId),
  )
}
