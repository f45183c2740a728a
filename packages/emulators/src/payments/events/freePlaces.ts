import type {Database} from '../../database/Database.ts'
import {hostIds, readAnswer} from '../../events/eventRecords.ts'
import type {Attendance, EventRecord} from '../../events/eventRecords.ts'
import {listTypes} from '../../events/places.ts'
import {findPrices, readEventPayment} from '../../events/prices.ts'
import type {EventPayment} from '../../events/prices.ts'
import {currencyOf, holdPath, noIntent, paymentPath, readHold} from './eventHolds.ts'
import type {Hold} from './eventHolds.ts'

const free = {priceInCents: 0}

/**
 * Who joins a paid party by an answer alone stays free: hosts have put them in, or they cost nothing by then.
 * Whoever is paid for comes with the payment.
 */
export function listFreeGuests(
  database: Database,
  {eventId = ''}: EventRecord,
  {answer, userId}: {answer: Attendance; userId: string},
) {
  const hold = readHold(database, eventId, userId)
  if (!hold) return {}
  const ofList = paymentPath(hold.groupId, eventId, userId)
  const path = hold.payment ? `${holdPath(eventId, userId)}/payment` : ofList
  const known = readAnswer(database, eventId, userId)?.guests
  const prices = database.read<EventPayment>(path)?.guestPrices
  const added = Object.keys(answer.guests ?? {}).filter(id => !known?.[id] && !prices?.[id])
  return Object.fromEntries(added.map(id => [`${path}/guestPrices/${id}`, free]))
}

/**
 * Who came in without paying owes nothing later either: their role paid it all, a host put them in, or the
 * event was free by then. The record keeps that promise, and shows hosts why nothing is charged.
 */
export function recordFreePlace(database: Database, event: EventRecord, userId: string) {
  const {communityId: groupId, eventId = ''} = event
  const answer = readAnswer(database, eventId, userId)
  const type = listTypes(event).find(({id}) => id === answer?.registrationTypeId)
  if (!groupId || !type || answer?.going !== 'yes') return
  const known = readEventPayment(database, event, userId)
  const guestIds = Object.keys(answer.guests ?? {})
  // A price that hosts had set before is for those who pay.
  if (known?.status || hostIds(event).includes(userId)) return
  if (readHold(database, eventId, userId)) return
  const {discount, listPrice, ofGuests} = findPrices(database, {answer, event, type, userId})
  if (listPrice + ofGuests === 0) return
  const isFreeByRole = discount === 1
  database.write({
    [holdPath(eventId, userId)]: {groupId, intentId: noIntent} satisfies Hold,
    [paymentPath(groupId, eventId, userId)]: {
      currency: currencyOf(event, type),
      ...(isFreeByRole && {discountPercent: discount}),
      guestPrices: Object.fromEntries(guestIds.map(id => [id, free])),
      priceInCents: isFreeByRole ? listPrice : 0,
      registrationTypeId: type.id,
      status: 'scheduled',
    } satisfies EventPayment,
  })
}
