import type {Database} from '../../database/Database.ts'
import {hasEnded, readAnswer} from '../../events/eventRecords.ts'
import type {EventRecord, Guest} from '../../events/eventRecords.ts'
import {listKept, readReservations} from '../../events/places.ts'
import type {ListedType} from '../../events/places.ts'
import {readEventPayment} from '../../events/prices.ts'
import type {EventPayment} from '../../events/prices.ts'
import {purposeOf} from '../charges.ts'
import type {Purpose} from '../charges.ts'
import {readIntent} from '../provider/provider.ts'
import type {Intent} from '../provider/provider.ts'

/** What a payment for an event says of itself. */
export type EventPurpose = Purpose & {
  /** What the payer was told: a price that changes meanwhile is for whoever comes next. */
  agreed?: Omit<EventPayment, 'registrationTypeId' | 'status'>
  /** The payer was told that they may cancel until then. */
  billedAt?: number
  eventId: string
  guests?: Record<string, Guest>
  /** Takes the money of a party that is registered already. */
  isCharge?: boolean
  registrationTypeId: string
  totalInCents?: number
  type: 'eventPayment'
}

/** What the card was asked for, line by line: prices may change before it is paid. */
export type Charge = Pick<EventPayment, 'feeInCents' | 'guestPrices' | 'priceInCents'> & {
  /** before the discount */
  listPriceInCents: number
}

/** Ties a registered party to its money. */
export type Hold = {
  /** in place of the day that the payer was told: the event has been moved to before it */
  billedAt?: number
  /** the day that they were told since they paid, in place of the one that they read then */
  billedFrom?: number
  charge?: Charge
  groupId: string
  /** They came no more when it was over: their payment comes back if it takes place another day. */
  hasLeft?: true
  intentId: string
  /** Nothing is taken and nothing given back any more, unless the date was wrong and is put right. */
  isOver?: true
  /** what stood in the list for who still waited when the event was over */
  payment?: EventPayment
  /**
   * `awaited`: they wait for a place. `hosting`: they need none, and hear of it before they have to pay again.
   * `late`: they got one once the event had begun, or lost a paid one then. They have read of no charge but
   * for being there, and that holds wherever the event is moved.
   */
  place?: 'awaited' | 'hosting' | 'late'
}

/** Stands in the hold of a party that has nothing to pay. */
export const noIntent = 'none'

export const holdsPath = (eventId: string) => `eventHolds/${eventId}`
export const holdPath = (eventId: string, userId: string) => `${holdsPath(eventId)}/${userId}`
export const readHold = (database: Database, eventId: string, userId: string) =>
  database.read<Hold>(holdPath(eventId, userId))
export const paymentPath = (groupId: string, eventId: string, userId: string) =>
  `stripe/eventPayments/${groupId}/${eventId}/${userId}`

export const eventPurposeOf = (intent: Intent | null) =>
  intent && purposeOf<EventPurpose>(intent, 'eventPayment')

export const currencyOf = ({currency}: EventRecord, type: ListedType) =>
  type.currency || currency || 'usd'

/** Money that was taken, and not given back. */
export const isTaken = ({amount, status}: Intent) => status === 'succeeded' && amount !== undefined

/** Whether somebody gets money back who loses their place now: for an event that is over it stays paid. */
export function getsRefund(
  database: Database,
  event: Pick<EventRecord, 'eventId' | 'timestamp' | 'timestampEnd'>,
  userId: string,
) {
  const hold = readHold(database, event.eventId ?? '', userId)
  const intent = hold && readIntent(database, hold.intentId)
  return intent !== null && isTaken(intent) && !hasEnded(event)
}

/** Whether their place still has to be paid for, be it on a later day. */
export function isUnpaidPlace(database: Database, eventId: string, userId: string) {
  const intentId = readHold(database, eventId, userId)?.intentId ?? noIntent
  const intent = readIntent(database, intentId)
  return intent !== null && !isTaken(intent)
}

/** Whether the place that they get now costs them something only if they are there. */
export const isLatePlace = ({isOver, place}: Hold, {timestamp = 0}: EventRecord) =>
  // Nobody is late for another date.
  !isOver && (place === 'late' || (place !== undefined && timestamp <= Date.now()))

const ownPrice = ({
  discountPercent = 0,
  priceInCents = 0,
  priceWasAdjusted,
}: NonNullable<EventPurpose['agreed']> = {}) =>
  priceWasAdjusted ? priceInCents : Math.round(priceInCents * (1 - discountPercent))

/** What somebody was told when they left their card: no more is ever taken from it unasked. */
export function findAgreedPrice(
  database: Database,
  eventId: string,
  {guestId, userId}: {guestId?: string; userId: string},
) {
  const {intentId = noIntent} = readHold(database, eventId, userId) ?? {}
  // Who came in for free has left no card.
  const isComing = readAnswer(database, eventId, userId)?.going === 'yes'
  if (isComing && intentId === noIntent) return 0
  const agreed = eventPurposeOf(readIntent(database, intentId))?.agreed
  if (!agreed) return Infinity
  if (guestId) return agreed.guestPrices?.[guestId]?.priceInCents ?? Infinity
  return ownPrice(agreed)
}

/** Whether somebody has agreed to pay for a type, or is about to. */
export function isBeingSold(database: Database, event: EventRecord, typeId: string) {
  const {eventId = ''} = event
  const holds = Object.entries(database.read<Record<string, Hold>>(holdsPath(eventId)) ?? {})
  const hasAgreed = holds.some(([userId, {intentId, payment}]) => {
    const agreed = payment ?? readEventPayment(database, event, userId)
    return intentId !== noIntent && agreed?.registrationTypeId === typeId
  })
  const buyerIds = Object.keys(readReservations(database, eventId))
  const kept = buyerIds.flatMap(userId => listKept(database, eventId, userId))
  return hasAgreed || kept.some(({registrationTypeId}) => registrationTypeId === typeId)
}

/** What they read of fees: hosts may pass them on later, to others. */
export function findAgreedFee({agreed, totalInCents = Infinity}: Partial<EventPurpose>) {
  const ofGuests = Object.values(agreed?.guestPrices ?? {})
  const sum = ofGuests.reduce((total, {priceInCents = 0}) => total + priceInCents, 0)
  return totalInCents - ownPrice(agreed) - sum
}
