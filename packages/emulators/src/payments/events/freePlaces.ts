import type {Database} from '../../database/Database.ts'
import {hostIds, readAnswer} from '../../events/eventRecords.ts'
import type {Attendance, EventRecord} from '../../events/eventRecords.ts'
import {listTypes} from '../../events/places.ts'
import {findPrices, readEventPayment} from '../../events/prices.ts'
import type {EventPayment} from '../../events/prices.ts'
import {currencyOf, holdPath, noIntent, paymentPath, readHold} from './eventHolds.ts'
import type {Hold} from './eventHolds.ts'

const freePrice = {priceInCents: 0}

/**
 * Guests who are added without a payment stay free: a host added them, or their price was 0. Returns the
 * changes that store this.
 */
export function listFreeGuests(
  database: Database,
  {eventId = ''}: EventRecord,
  {answer, userId}: {answer: Attendance; userId: string},
) {
  const hold = readHold(database, eventId, userId)
  if (!hold) return {}
  const listedPath = paymentPath(hold.groupId, eventId, userId)
  const path = hold.payment ? `${holdPath(eventId, userId)}/payment` : listedPath
  const formerGuests = readAnswer(database, eventId, userId)?.guests
  const prices = database.read<EventPayment>(path)?.guestPrices
  const added = Object.keys(answer.guests ?? {}).filter(id => !formerGuests?.[id] && !prices?.[id])
  return Object.fromEntries(added.map(id => [`${path}/guestPrices/${id}`, freePrice]))
}

/**
 * Records that a user who registered without paying won't be charged later: their role gave a full discount,
 * a host added them, or the event was free. Hosts see the reason in the payment record.
 */
export function recordFreePlace(database: Database, event: EventRecord, userId: string) {
  const {communityId: groupId, eventId = ''} = event
  const answer = readAnswer(database, eventId, userId)
  const type = listTypes(event).find(({id}) => id === answer?.registrationTypeId)
  if (!groupId || !type || answer?.going !== 'yes') return
  const payment = readEventPayment(database, event, userId)
  const guestIds = Object.keys(answer.guests ?? {})
  // Skips prices that hosts set before, which apply to paying users.
  if (payment?.status || hostIds(event).includes(userId)) return
  if (readHold(database, eventId, userId)) return
  const {discount, listPrice, ofGuests} = findPrices(database, {answer, event, type, userId})
  if (listPrice + ofGuests === 0) return
  const isFreeByRole = discount === 1
  database.write({
    [holdPath(eventId, userId)]: {groupId, intentId: noIntent} satisfies Hold,
    [paymentPath(groupId, eventId, userId)]: {
      currency: currencyOf(event, type),
      ...(isFreeByRole && {discountPercent: discount}),
      guestPrices: Object.fromEntries(guestIds.map(id => [id, freePrice])),
      priceInCents: isFreeByRole ? listPrice : 0,
      registrationTypeId: type.id,
      status: 'scheduled',
    } satisfies EventPayment,
  })
}
