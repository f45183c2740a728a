/*
 * Charges a registered party for its event and stores how the amount is made up. `listCharge`
 * splits a total into the user's own price, the guests' prices and a fee. `chargeParty` and
 * `lowerDebt` both write that split to the party's hold before they touch the payment intent. The
 * first captures an authorized amount or confirms a new intent with the saved card, while the
 * second only reduces an existing intent.
 */
import type {Database} from '../../database/Database.ts'
import {findPrices} from '../../events/prices.ts'
import type {Party} from '../../events/prices.ts'
import {newKey} from '../../ids.ts'
import type {World} from '../../World.ts'
import {captureIntent, confirmIntent, createIntent, lowerIntent} from '../provider/provider.ts'
import {currencyOf, eventPurposeOf, holdPath} from './eventHolds.ts'
import type {Charge} from './eventHolds.ts'
import type {ReadParty} from './readParty.ts'

/**
 * The fee is whatever the prices leave over: an amount of 1150 with 800 for the user and 300 for
 * guests gives 50. A remainder of 0 is stored as undefined.
 */
export function listCharge(database: Database, party: Party, amount: number): Charge {
  const {guestPrices, listPrice, ofGuests, own} = findPrices(database, party)
  return {
    feeInCents: amount - own - ofGuests || undefined,
    // Only the guests who are still in the party.
    guestPrices,
    listPriceInCents: listPrice,
    priceInCents: own,
  }
}

export function chargeParty(
  {database}: World,
  {eventId, facts, intent, partyDetails, userId}: ReadParty,
) {
  const purpose = eventPurposeOf(intent)
  if (!partyDetails || !intent || !purpose) return
  const {priceInCents} = facts
  const path = holdPath(eventId, userId)
  database.write({[`${path}/charge`]: listCharge(database, partyDetails, priceInCents)})
  // An authorized amount is captured on the same intent, so the hold keeps its `intentId` and no
  // second intent is created.
  if (facts.paymentState === 'held') {
    captureIntent(database, intent, priceInCents)
    return
  }
  const newCharge = createIntent(database, {
    amount: priceInCents,
    currency: currencyOf(partyDetails.event, partyDetails.type),
    customerId: intent.customerId,
    purpose: {...purpose, isCharge: true, paymentId: newKey()},
  })
  // The hold must point to the new intent before the confirmation, so that its outcome is matched
  // with this intent and not with the earlier one.
  database.write({[`${path}/intentId`]: newCharge.id})
  confirmIntent(database, newCharge, {offSession: true, paymentMethodId: intent.paymentMethodId})
}

/** Reduces the debt of a declined charge when guests are removed or prices drop. */
export function lowerDebt(
  {database}: World,
  {eventId, facts, intent, partyDetails, userId}: ReadParty,
) {
  const {priceInCents} = facts
  // An intent of 1500 drops to a price of 1000, but one of 1000 stays as it is when the price
  // rises to 2000.
  if (!partyDetails || !intent?.amount || intent.amount <= priceInCents) return
  const charge = listCharge(database, partyDetails, priceInCents)
  database.write({[`${holdPath(eventId, userId)}/charge`]: charge})
  lowerIntent(database, intent, priceInCents)
}
