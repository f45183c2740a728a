import type {Database} from '../../database/Database.ts'
import {hasEnded, readAnswer} from '../../events/eventRecords.ts'
import type {EventRecord, Guest} from '../../events/eventRecords.ts'
import {listActiveReservations, readReservations} from '../../events/places.ts'
import type {ListedType} from '../../events/places.ts'
import {readEventPayment} from '../../events/prices.ts'
import type {EventPayment} from '../../events/prices.ts'
import {purposeOf} from '../charges.ts'
import type {Purpose} from '../charges.ts'
import {readIntent} from '../provider/provider.ts'
import type {Intent} from '../provider/provider.ts'

/** Data attached to the payment intent of an event. */
export type EventPurpose = Purpose & {
  /** The prices that the user agreed to. Later price changes don't apply to them. */
  agreed?: Omit<EventPayment, 'registrationTypeId' | 'status'>
  /** Until when the user was told that they can cancel. */
  billedAt?: number
  eventId: string
  guests?: Record<string, Guest>
  /** The intent charges a party that is already registered. */
  isCharge?: boolean
  registrationTypeId: string
  totalInCents?: number
  type: 'eventPayment'
}

/** The charged amounts, itemized, because prices may change before the charge succeeds. */
export type Charge = Pick<EventPayment, 'feeInCents' | 'guestPrices' | 'priceInCents'> & {
  /** before the discount */
  listPriceInCents: number
}

/** Links a registered party to its payment intent. */
export type Hold = {
  /** Overrides the agreed billing day while the event is scheduled before it. */
  billedAt?: number
  /** The latest billing day that the user was notified of. Replaces the one at checkout. */
  billedFrom?: number
  charge?: Charge
  groupId: string
  /** They were removed after the event. They get a refund if it gets a new date. */
  hasLeft?: true
  intentId: string
  /** The event is over: no more charges or refunds, unless it gets a new date. */
  isOver?: true
  /** The payment record of an unpaid user, moved here after the event. */
  payment?: EventPayment
  /**
   * `awaited`: on the waitlist. `hosting`: a host, who needs no ticket, or a former host who hasn't been
   * notified of the price yet. `late`: got a place, or lost a paid one, after the event had started. They
   * were told that they pay only if they check in, which stays valid if the event moves.
   */
  place?: 'awaited' | 'hosting' | 'late'
}

/** The `intentId` of a party that has nothing to pay. */
export const noIntent = 'none'

export const holdsPath = (eventId: string) => `eventHolds/${eventId}`
export const holdPath = (eventId: string, userId: string) => `${holdsPath(eventId)}/${userId}`
export const readHold = (database: Database, eventId: string, userId: string) =>
  database.read<Hold>(holdPath(eventId, userId))

/** Whether the user's place costs something, or did when they registered. */
export const hasIntent = (database: Database, eventId: string, userId: string) =>
  (readHold(database, eventId, userId)?.intentId ?? noIntent) !== noIntent

export const paymentPath = (groupId: string, eventId: string, userId: string) =>
  `stripe/eventPayments/${groupId}/${eventId}/${userId}`

export const eventPurposeOf = (intent: Intent | null) =>
  intent && purposeOf<EventPurpose>(intent, 'eventPayment')

export const currencyOf = ({currency}: EventRecord, type: ListedType) =>
  type.currency || currency || 'usd'

/** Whether a charge succeeded and wasn't refunded. */
export const isTaken = ({amount, status}: Intent) => status === 'succeeded' && amount !== undefined

/** Whether a user who loses their place now gets a refund. There are no refunds after the event. */
export function getsRefund(
  database: Database,
  event: Pick<EventRecord, 'eventId' | 'timestamp' | 'timestampEnd'>,
  userId: string,
) {
  const hold = readHold(database, event.eventId ?? '', userId)
  const intent = hold && readIntent(database, hold.intentId)
  return intent !== null && isTaken(intent) && !hasEnded(event)
}

/** Whether the user's place is still to be paid, now or later. */
export function isUnpaidPlace(database: Database, eventId: string, userId: string) {
  const intentId = readHold(database, eventId, userId)?.intentId ?? noIntent
  const intent = readIntent(database, intentId)
  return intent !== null && !isTaken(intent)
}

/** Whether the user pays only if they check in, because they got their place after the start. */
export const isLatePlace = ({isOver, place}: Hold, {timestamp = 0}: EventRecord) =>
  // Doesn't apply to a new date.
  !isOver && (place === 'late' || (place !== undefined && timestamp <= Date.now()))

const ownPrice = ({
  discountPercent = 0,
  priceInCents = 0,
  priceWasAdjusted,
}: NonNullable<EventPurpose['agreed']> = {}) =>
  priceWasAdjusted ? priceInCents : Math.round(priceInCents * (1 - discountPercent))

/** The price that the user agreed to. They are never charged more without confirming it. */
export function findAgreedPrice(
  database: Database,
  eventId: string,
  {guestId, userId}: {guestId?: string; userId: string},
) {
  const {intentId = noIntent} = readHold(database, eventId, userId) ?? {}
  // Attendees without an intent registered for free.
  const isComing = readAnswer(database, eventId, userId)?.going === 'yes'
  if (isComing && intentId === noIntent) return 0
  const agreed = eventPurposeOf(readIntent(database, intentId))?.agreed
  if (!agreed) return Infinity
  if (guestId) return agreed.guestPrices?.[guestId]?.priceInCents ?? Infinity
  return ownPrice(agreed)
}

/** Whether a user has agreed to pay for a ticket type, or is checking out with it. */
export function isBeingSold(database: Database, event: EventRecord, typeId: string) {
  const {eventId = ''} = event
  const holds = Object.entries(database.read<Record<string, Hold>>(holdsPath(eventId)) ?? {})
  const hasAgreed = holds.some(([userId, {intentId, payment}]) => {
    const agreed = payment ?? readEventPayment(database, event, userId)
    return intentId !== noIntent && agreed?.registrationTypeId === typeId
  })
  const buyerIds = Object.keys(readReservations(database, eventId))
  const reserved = buyerIds.flatMap(userId => listActiveReservations(database, eventId, userId))
  return hasAgreed || reserved.some(({registrationTypeId}) => registrationTypeId === typeId)
}

/**
 * The service fee that the user agreed to. Hosts may start passing it on later, but only to new attendees.
 */
export function findAgreedFee({agreed, totalInCents = Infinity}: Partial<EventPurpose>) {
  const ofGuests = Object.values(agreed?.guestPrices ?? {})
  const sum = ofGuests.reduce((total, {priceInCents = 0}) => total + priceInCents, 0)
  return totalInCents - ownPrice(agreed) - sum
}
