/*
 * Turns a recorded debt into a payment intent and tries the saved card at once. It reads the
 * customer, the user's answer and the event, creates the intent, and links the debt record to it
 * before confirming. If the debt belongs to the place that the user has now, the same write also
 * creates a hold, so that the place and the charge are connected.
 */
import type {IncompletePaymentRecord} from '../../../../components/src/model/payments/paymentRecords.ts'
import type {Database} from '../../database/Database.ts'
import {readAnswer, readEvent} from '../../events/eventRecords.ts'
import {listTypes} from '../../events/places.ts'
import {readCustomer} from '../paymentRecords.ts'
import {confirmIntent, createIntent} from '../provider/provider.ts'
import {listCharge} from './chargeParty.ts'
import {holdPath, paymentPath} from './eventHolds.ts'
import type {EventPurpose, Hold} from './eventHolds.ts'

/**
 * Charges the saved card for a debt that has no payment intent yet. If the card is declined, the user can pay
 * with another one.
 */
export function payEventDebt(database: Database, userId: string, debt: IncompletePaymentRecord) {
  const {amountInCents, communityId = '', currency = 'usd', eventId = '', eventName} = debt
  const {customerId = '', paymentMethod} = readCustomer(database, userId)
  const answer = readAnswer(database, eventId, userId)
  const event = readEvent(database, eventId)
  // Only a user who is still going has a ticket type here. Without one, `type` isn't found and no
  // hold is written.
  const typeId = answer?.going === 'yes' ? answer.registrationTypeId : undefined
  const type = event && listTypes(event).find(({id}) => id === typeId)
  // The debt counts as one for the current place only if the answer has the same ticket type as
  // the payment record.
  const isForPlace =
    typeId === database.read(`${paymentPath(communityId, eventId, userId)}/registrationTypeId`)
  const path = `stripe/incompletePayments/${userId}/${debt.id}`
  const charge = createIntent(database, {
    amount: amountInCents,
    currency,
    customerId,
    purpose: {
      communityId,
      eventId,
      eventName,
      isCharge: true,
      paymentId: debt.id ?? '',
      registrationTypeId: typeId ?? '',
      type: 'eventPayment',
      userId,
    } satisfies EventPurpose,
  })
  // The secret and id are stored before the confirmation, so the debt already has an intent to pay
  // with if the card is declined. `listCharge` splits the debt's amount by the prices found now,
  // and any difference ends up in the fee.
  database.write({
    [`${path}/paymentIntentClientSecret`]: charge.secret,
    [`${path}/paymentIntentId`]: charge.id,
    // The refund if the user loses their place.
    ...(isForPlace &&
      answer &&
      type && {
        [holdPath(eventId, userId)]: {
          charge: listCharge(database, {answer, event, type, userId}, amountInCents ?? 0),
          groupId: communityId,
          intentId: charge.id,
        } satisfies Hold,
      }),
  })
  return confirmIntent(database, charge, {offSession: true, paymentMethodId: paymentMethod?.id})
}
