import type {Database, Path} from '../database/Database.ts'
import {readAttendance, readEvent} from '../events/eventRecords.ts'
import type {World} from '../World.ts'
import {eventPurposeOf, holdsPath} from './events/eventHolds.ts'
import type {Hold} from './events/eventHolds.ts'
import {applyIntent} from './events/applyIntent.ts'
import {recordFreePlace} from './events/freePlaces.ts'
import {releaseExpiredReservations} from './events/reserveParty.ts'
import {updatePartyPayment} from './events/updatePartyPayment.ts'
import {changedIntents} from './provider/provider.ts'

/**
 * Paid places. The places of a party are kept while it pays (`reserveParty`); the provider's word that its
 * card is good registers it (`followIntent`, `registerParty`); and from then on `findPartyPhase` tells how it
 * stands, at each change and as time goes by, and `settleParty` does what that asks for.
 */

function updateEventPayments(world: World, eventId: string) {
  const holds = world.database.read<Record<string, Hold>>(holdsPath(eventId)) ?? {}
  for (const [userId, hold] of Object.entries(holds))
    updatePartyPayment(world, eventId, userId, hold)
}

function recordFreePlaces(database: Database, eventId: string, userIds: Iterable<string>) {
  const event = readEvent(database, eventId)
  if (!event || event.canceled) return
  for (const userId of userIds) recordFreePlace(database, {...event, eventId}, userId)
}

/** Keeps places and money in step with the provider's word, with the answers and with the events. */
export function onEventPaymentsChanged(world: World, paths: readonly Path[]) {
  const {database} = world
  for (const intent of changedIntents(database, paths)) {
    const purpose = eventPurposeOf(intent)
    if (purpose) applyIntent(world, intent, purpose)
  }
  /** whose answers have changed, event by event; all of them where the event itself has */
  const events = new Map<string, Set<string>>()
  for (const [area, version, eventId, userId] of paths) {
    const isEvent = area === 'events' || area === 'eventAttendance'
    if (!isEvent || version !== 'v2' || !eventId) continue
    const changed = userId && area === 'eventAttendance' ? [userId] : null
    const userIds = changed ?? Object.keys(readAttendance(database, eventId))
    events.set(eventId, new Set([...(events.get(eventId) ?? []), ...userIds]))
  }
  for (const [eventId, userIds] of events) {
    updateEventPayments(world, eventId)
    recordFreePlaces(database, eventId, userIds)
  }
}

/** Charges what is due by now, and gives up places that nobody paid for in time. */
export function processEventPayments(world: World) {
  for (const eventId of Object.keys(world.database.read<object>('eventHolds') ?? {})) {
    updateEventPayments(world, eventId)
  }
  releaseExpiredReservations(world.database)
}
