import type {Database} from '../../database/Database.ts'
import {buildDebtRemoval} from '../charges.ts'
import {attachPaymentMethod, cancelIntent, readIntent, refundIntent} from '../provider/provider.ts'
import type {Intent} from '../provider/provider.ts'
import {eventPurposeOf, holdPath, isTaken, paymentPath} from './eventHolds.ts'
import type {Hold} from './eventHolds.ts'

/** Refunds a charge, or cancels an open intent with its debt. */
export function releaseIntent(database: Database, intent: Intent | null) {
  const purpose = eventPurposeOf(intent)
  if (!intent || !purpose) return
  if (isTaken(intent)) refundIntent(database, intent)
  else {
    cancelIntent(database, intent)
    database.write(buildDebtRemoval(database, purpose))
  }
}

type HeldParty = {eventId: string; hold: Hold; userId: string}

export function releaseParty(database: Database, {eventId, hold, userId}: HeldParty) {
  database.write({
    [holdPath(eventId, userId)]: null,
    [paymentPath(hold.groupId, eventId, userId)]: null,
  })
  releaseIntent(database, readIntent(database, hold.intentId))
}

/** Refunds users who lost their place. Their card stays saved in case they get another one. */
export function postponePayment(database: Database, {eventId, hold, userId}: HeldParty) {
  const path = paymentPath(hold.groupId, eventId, userId)
  const {charge} = hold
  database.write({
    [`${holdPath(eventId, userId)}/charge`]: null,
    ...(charge && {[`${path}/priceInCents`]: charge.listPriceInCents}),
    [`${path}/feeInCents`]: null,
    [`${path}/status`]: 'scheduled',
  })
  const intent = readIntent(database, hold.intentId)
  if (intent?.paymentMethodId) {
    attachPaymentMethod(database, intent.paymentMethodId, intent.customerId)
  }
  releaseIntent(database, intent)
}
