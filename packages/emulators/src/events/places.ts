import type {Database} from '../database/Database.ts'
import {readRoleMemberIds, readRoles} from '../records/membership.ts'
import {readAnswer, readAttendance} from './eventRecords.ts'
import type {Attendance, EventRecord, Going, RegistrationType} from './eventRecords.ts'

const day = 24 * 60 * 60 * 1000

export type ListedType = RegistrationType & {goingStatus: Going; id: string}

export const partySize = ({guests = {}}: Attendance) => 1 + Object.keys(guests).length

const isFull = (database: Database, eventId: string, {cap, id}: ListedType) => {
  if (!cap) return false
  const taken = Object.values(readAttendance(database, eventId))
    .filter(({going, registrationTypeId}) => going === 'yes' && registrationTypeId === id)
    .reduce((sum, answer) => sum + partySize(answer), 0)
  return taken >= cap
}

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
  const held = readAnswer(database, eventId, id)?.registrationTypeId
  return listTypes(event).filter(
    type => type.id === held || (!type.closed && !isFull(database, eventId, type)),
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
  if (!type.cap) return true
  const others = Object.entries(readAttendance(database, eventId))
    .filter(([id, other]) => id !== userId && other.going === 'yes')
    .filter(([, other]) => other.registrationTypeId === type.id)
    .reduce((sum, [, other]) => sum + partySize(other), 0)
  return others + partySize(answer) <= type.cap
}

/** For some days only members with the right role may take a place. */
export function isReserved(database: Database, event: EventRecord, userId: string) {
  const {communityId, createdAt = 0, priorityAccess} = event
  if (!communityId || !priorityAccess?.enabled) return false
  const {durationInDays} = priorityAccess
  if (durationInDays && Date.now() > createdAt + durationInDays * day) return false
  return !readRoles(database, communityId).some(
    ({benefits, id}) =>
      benefits?.eventPriorityAccess &&
      readRoleMemberIds(database, communityId, id).includes(userId),
  )
}
