import type {Database} from '../database/Database.ts'
import {newId} from '../ids.ts'
import {hostIds, readAttendance} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {readEventPayment} from './prices.ts'

/**
 * Keeps all ticket types of a published event, because attendees have registered with them. An outdated form
 * may omit some. Events without ticket types have an unnamed ticket: if such an event gets its first types,
 * the attendees who have the unnamed ticket keep it as a closed type called `defaultName`.
 */
export function preserveTickets(
  database: Database,
  event: EventRecord,
  before: EventRecord,
  defaultName: string,
): {changes: Record<string, unknown>; event: EventRecord} {
  const {communityId, eventId = ''} = event
  const registrationTypes = {...before.registrationTypes, ...event.registrationTypes}
  const orders = Object.values(registrationTypes).map(({order = 0}) => order)
  if (before.isDraft || orders.length === 0) return {changes: {}, event}

  const hosts = hostIds(event)
  const holdersOfUnnamedTicket = Object.entries(readAttendance(database, eventId))
    .filter(([userId, {going, hosting}]) => going === 'yes' && !hosting && !hosts.includes(userId))
    .filter(([, {registrationTypeId = ''}]) => !registrationTypes[registrationTypeId])
    .map(([userId]) => userId)
  if (holdersOfUnnamedTicket.length === 0)
    return {changes: {}, event: {...event, registrationTypes}}

  const typeId = newId()
  const {currency, priceInCents} = before
  registrationTypes[typeId] = {
    closed: true,
    currency,
    name: defaultName,
    order: Math.max(...orders) + 1,
    priceInCents,
  }
  const changes = holdersOfUnnamedTicket.flatMap(userId => [
    [`eventAttendance/v2/${eventId}/${userId}/registrationTypeId`, typeId],
    ...(readEventPayment(database, event, userId)
      ? [[`stripe/eventPayments/${communityId}/${eventId}/${userId}/registrationTypeId`, typeId]]
      : []),
  ])
  return {changes: Object.fromEntries(changes), event: {...event, registrationTypes}}
}
