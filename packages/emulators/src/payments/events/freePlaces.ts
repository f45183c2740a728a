import type {Database} from '../../database/Database.ts'
import {hostIds, readAnswer} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {listTypes} from '../../events/places.ts'
import {findPrices, readEventPayment} from '../../events/prices.ts'
import type {EventPayment} from '../../events/prices.ts'
import {currencyOf, holdPath, noIntent, paymentPath, readHold} from './eventHolds.ts'
import type {Hold} from './eventHolds.ts'

const free = {priceInCents: 0}

/**
 * Who came in without paying owes nothing later either: their role paid it all, a host put them in, or the
 * event was free by then. The record keeps that promise, and shows hosts why nothing is charged.
 */
export function noteFreePlace(database: Database, event: EventRecord, userId: string) {
  const {communityId: groupId, eventId = ''} = event
  const answer = readAnswer(database, eventId, userId)
  const type = listTypes(event).find(({id}) => id === answer?.registrationTypeId)
  if (!groupId || !type || answer?.going !== 'yes') return
  const hold = readHold(database, eventId, userId)
  const path = paymentPath(groupId, eventId, userId)
  const known = readEventPayment(database, event, userId)
  const guestIds = Object.keys(answer.guests ?? {})
  if (hold) {
    // Whom hosts put into a party, nobody has agreed to pay for.
    const added = guestIds.filter(id => !known?.guestPrices?.[id])
    if (added.length === 0 || hold.payment || known?.registrationTypeId !== type.id) return
    database.write(Object.fromEntries(added.map(id => [`${path}/guestPrices/${id}`, free])))
    return
  }
  // A price that hosts had set before is for those who pay.
  if (known?.status || hostIds(event).includes(userId)) return
  const {discount, listPrice, ofGuests} = findPrices(database, {answer, event, type, userId})
  if (listPrice + ofGuests === 0) return
  const isFreeByRole = discount === 1
  database.write({
    [holdPath(eventId, userId)]: {groupId, intentId: noIntent} satisfies Hold,
    [path]: {
      currency: currencyOf(event, type),
      ...(isFreeByRole && {discountPercent: discount}),
      guestPrices: Object.fromEntries(guestIds.map(id => [id, free])),
      priceInCents: isFreeByRole ? listPrice : 0,
      registrationTypeId: type.id,
      status: 'scheduled',
    } satisfies EventPayment,
  })
}
