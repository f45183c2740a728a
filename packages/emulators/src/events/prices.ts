import type {EventPaymentRecord} from '../../../components/src/model/events/eventRecords.ts'
import type {Database} from '../database/Database.ts'
import {hasRole, readRoles} from '../records/membership.ts'
import {hostIds} from './eventRecords.ts'
import type {Attendance, EventRecord} from './eventRecords.ts'
import type {ListedType} from './places.ts'

export type EventPayment = EventPaymentRecord

export type Party = {answer: Attendance; event: EventRecord; type: ListedType; userId: string}

export const readEventPayment = (database: Database, event: EventRecord, userId: string) =>
  event.communityId
    ? database.read<EventPayment>(
        `stripe/eventPayments/${event.communityId}/${event.eventId}/${userId}`,
      )
    : null

/** Whether anything was charged, even if only for guests. */
const hasPaid = (payment: EventPayment | null) =>
  payment?.status === 'paid' &&
  [payment, ...Object.values(payment.guestPrices ?? {})].some(({priceInCents}) => priceInCents)

/** Whether the user keeps their place after losing access to the event, since it is paid or used. */
export const keepsPlace = (
  database: Database,
  event: EventRecord,
  {answer, userId}: {answer: Attendance | null; userId: string},
) => answer?.checkedIn === true || readEventPayment(database, event, userId)?.status === 'paid'

/** Whether the party has been charged, or the event has begun and they still owe a refused payment. */
export const isBilled = ({timestamp = 0}: EventRecord, payment: EventPayment | null) =>
  hasPaid(payment) || (payment?.status === 'error' && timestamp <= Date.now())

const roleDiscount = (database: Database, {communityId}: EventRecord, userId: string) =>
  communityId
    ? Math.max(
        0,
        ...readRoles(database, communityId)
          .filter(({id}) => hasRole(database, communityId, id, userId))
          .map(({benefits}) => benefits?.eventDiscountPercent ?? 0),
      )
    : 0

/** Calculates what a party costs. Role discounts apply to the member only, not to guests. */
export function findPrices(database: Database, {answer, event, type, userId}: Party) {
  const storedPayment = readEventPayment(database, event, userId)
  // Agreed prices apply only to the ticket type that they were agreed for.
  const isForType =
    !storedPayment?.registrationTypeId || storedPayment.registrationTypeId === type.id
  const payment = isForType ? storedPayment : null
  const price = type.priceInCents ?? event.priceInCents ?? 0
  const isFixed = payment?.priceWasAdjusted || payment?.status === 'paid'
  const findDiscount = () =>
    hostIds(event).includes(userId) ? 0 : roleDiscount(database, event, userId)
  // Users who become hosts keep a discount that was agreed before.
  const discount = isFixed ? 0 : (payment?.discountPercent ?? findDiscount())
  const guestPrice = type.guestSettings?.priceInCents ?? price
  // If the ticket has become free, nobody pays an earlier price.
  const findAgreed = (agreed: {priceInCents?: number} | null | undefined, present: number) =>
    present === 0 && payment?.status !== 'paid' ? 0 : (agreed?.priceInCents ?? present)
  const listPrice = findAgreed(payment, price)
  const guestPrices = Object.fromEntries(
    Object.keys(answer.guests ?? {}).map(guestId => [
      guestId,
      {priceInCents: findAgreed(payment?.guestPrices?.[guestId], guestPrice)},
    ]),
  )
  return {
    discount,
    guestPrices,
    listPrice,
    ofGuests: Object.values(guestPrices).reduce((sum, {priceInCents}) => sum + priceInCents, 0),
    own: Math.round(listPrice * (1 - Math.min(1, discount))),
    priceWasAdjusted: payment?.priceWasAdjusted,
  }
}

const priceOfParty = (database: Database, party: Party) => {
  const {ofGuests, own} = findPrices(database, party)
  return own + ofGuests
}

/** Whether what a party costs has been paid, or is going to be charged. */
export function isPaidFor(database: Database, party: Party) {
  const {answer, event, type, userId} = party
  if (priceOfParty(database, party) === 0) return true
  const payment = readEventPayment(database, event, userId)
  const isSettled = payment?.status === 'paid' || payment?.status === 'scheduled'
  return (
    isSettled &&
    payment.registrationTypeId === type.id &&
    Object.keys(answer.guests ?? {}).every(guestId => payment.guestPrices?.[guestId])
  )
}
