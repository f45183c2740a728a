import type {Database, Path} from '../database/Database.ts'
import {readAttendance, readEvent} from '../events/eventRecords.ts'
import {handleEach} from '../handleEach.ts'
import type {World} from '../World.ts'
import {eventPurposeOf, holdsPath} from './events/eventHolds.ts'
import type {Hold} from './events/eventHolds.ts'
import {applyIntent} from './events/applyIntent.ts'
import {recordFreePlace} from './events/freePlaces.ts'
import {releaseExpiredReservations} from './events/reserveParty.ts'
import {updatePartyPayment} from './events/updatePartyPayment.ts'
import {changedIntents, readIntent} from './provider/provider.ts'

/**
 * Payments for events. `reserveParty` reserves the places during checkout, and `applyIntent` registers the
 * party once the card is accepted. From then on, `updatePartyPayment` runs after each change and on a
 * schedule. It finds the current phase (`partyPhase.ts`) and charges or refunds accordingly.
 */

function updateEventPayments(world: World, eventId: string) {
  const holds = world.database.read<Record<string, Hold>>(holdsPath(eventId)) ?? {}
  handleEach(Object.entries(holds), ([userId, hold]) =>
    updatePartyPayment(world, eventId, userId, hold),
  )
}

function recordFreePlaces(database: Database, eventId: string, userIds: Iterable<string>) {
  const event = readEvent(database, eventId)
  if (!event || event.canceled) return
  for (const userId of userIds) recordFreePlace(database, {...event, eventId}, userId)
}

/**
 * Applies a payment that the app has completed with Stripe. The app's call can arrive before Stripe's webhook.
 */
export function applyEventPayment(world: World, intentId: string) {
  const intent = readIntent(world.database, intentId)
  const purpose = eventPurposeOf(intent)
  if (intent && purpose) applyIntent(world, intent, purpose)
}

/** Updates places and payments after changes of payment intents, RSVPs or events. */
export function onEventPaymentsChanged(world: World, paths: readonly Path[]) {
  const {database} = world
  for (const intent of changedIntents(database, paths)) {
    const purpose = eventPurposeOf(intent)
    if (purpose) applyIntent(world, intent, purpose)
  }
  /** The users whose RSVPs changed, by event; all attendees if the event itself changed. */
  const events = new Map<string, Set<string>>()
  for (const [area, version, eventId, userId] of paths) {
    const isEvent = area === 'events' || area === 'eventAttendance'
    if (!isEvent || version !== 'v2' || !eventId) continue
    const changedUserIds = userId && area === 'eventAttendance' ? [userId] : null
    const userIds = changedUserIds ?? Object.keys(readAttendance(database, eventId))
    events.set(eventId, new Set([...(events.get(eventId) ?? []), ...userIds]))
  }
  for (const [eventId, userIds] of events) {
    updateEventPayments(world, eventId)
    recordFreePlaces(database, eventId, userIds)
  }
}

/** Charges due payments, and releases reservations that weren't paid in time. */
export function processEventPayments(world: World) {
  releaseExpiredReservations(world.database)
  handleEach(Object.keys(world.database.read<object>('eventHolds') ?? {}), eventId =>
    updateEventPayments(world, eventId),
  )
}
