import type {Database} from '../database/Database.ts'
import {newId} from '../ids.ts'
import {hostIds, readAttendance} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {readEventPayment} from './prices.ts'

/**
 * Keeps all ticket types of a published event, even if an outdated form leaves some out, since attendees hold
 * them. If the event had only the implicit, unnamed ticket, it is kept for the attendees who have it, and
 * closed for others.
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
  const holders = Object.entries(readAttendance(database, eventId))
    .filter(([userId, {going, hosting}]) => going === 'yes' && !hosting && !hosts.includes(userId))
    .filter(([, {registrationTypeId = ''}]) => !registrationTypes[registrationTypeId])
    .map(([userId]) => userId)
  if (holders.length === 0) return {changes: {}, event: {...event, registrationTypes}}

  const typeId = newId()
  const {currency, priceInCents} = before
  registrationTypes[typeId] = {
    closed: true,
    currency,
    name: defaultName,
    order: Math.max(...orders) + 1,
    priceInCents,
  }
  const changes = holders.flatMap(userId => [
    [`eventAttendance/v2/${eventId}/${userId}/registrationTypeId`, typeId],
    ...(readEventPayment(database, event, userId)
      ? [[`stripe/eventPayments/${communityId}/${eventId}/${userId}/registrationTypeId`, typeId]]
      : []),
  ])
  return {changes: Object.fromEntries(changes), event: {...event, registrationTypes}}
}
