import type {Database} from '../../database/Database.ts'
import {findPrices} from '../../events/prices.ts'
import type {Party} from '../../events/prices.ts'
import {newKey} from '../../ids.ts'
import type {World} from '../../World.ts'
import {captureIntent, confirmIntent, createIntent, lowerIntent} from '../provider/provider.ts'
import {currencyOf, eventPurposeOf, holdPath} from './eventHolds.ts'
import type {Charge} from './eventHolds.ts'
import type {ReadParty} from './readParty.ts'

export function listCharge(database: Database, party: Party, amount: number): Charge {
  const {guestPrices, listPrice, ofGuests, own} = findPrices(database, party)
  return {
    feeInCents: amount - own - ofGuests || undefined,
    // Whoever was taken off the party before is not paid for.
    guestPrices,
    listPriceInCents: listPrice,
    priceInCents: own,
  }
}

export function chargeParty({database}: World, {eventId, facts, intent, sold, userId}: ReadParty) {
  const purpose = eventPurposeOf(intent)
  if (!sold || !intent || !purpose) return
  const {priceInCents} = facts
  const path = holdPath(eventId, userId)
  database.write({[`${path}/charge`]: listCharge(database, sold, priceInCents)})
  if (facts.money === 'held') {
    captureIntent(database, intent, priceInCents)
    return
  }
  const newCharge = createIntent(database, {
    amount: priceInCents,
    currency: currencyOf(sold.event, sold.type),
    customerId: intent.customerId,
    purpose: {...purpose, isCharge: true, paymentId: newKey()},
  })
  database.write({[`${path}/intentId`]: newCharge.id})
  confirmIntent(database, newCharge, {offSession: true, paymentMethodId: intent.paymentMethodId})
}

/** A refused card leaves a debt, which shrinks with the party and its prices until the event is over. */
export function lowerDebt({database}: World, {eventId, facts, intent, sold, userId}: ReadParty) {
  const {priceInCents} = facts
  if (!sold || !intent?.amount || intent.amount <= priceInCents) return
  const charge = listCharge(database, sold, priceInCents)
  database.write({[`${holdPath(eventId, userId)}/charge`]: charge})
  lowerIntent(database, intent, priceInCents)
}
