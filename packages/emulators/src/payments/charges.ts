import type {
  IncompletePaymentRecord,
  PaymentRecord,
} from '../../../components/src/model/payments/paymentRecords.ts'
import type {Database} from '../database/Database.ts'
import {newKey} from '../ids.ts'
import {readGroup} from '../records/groups.ts'
import {readCustomer} from './paymentRecords.ts'
import {cancelIntent, confirmIntent, createIntent, findIntents} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'

/** What every payment says of itself; each area adds what it needs once the money is there. */
export type Purpose = {
  communityId: string
  eventId?: string
  eventName?: string
  paymentId: string
  type: 'eventPayment' | 'groupMembership'
  userId: string
}

/** The purpose of an intent, if it is one of the area's own. */
export const purposeOf = <Own extends Purpose>(intent: Intent, type: Own['type']) =>
  intent.purpose?.type === type ? (intent.purpose as Own) : null

/**
 * Charges somebody's saved card. What becomes of it reaches the area as a change of the intent, be it
 * now or once the card's bank has been asked.
 */
export function chargeSavedCard<Own extends Purpose>(
  database: Database,
  {
    amount,
    currency,
    offSession,
    ...purpose
  }: Omit<Own, 'paymentId'> & {amount: number; currency: string; offSession: boolean},
) {
  const {customerId = '', paymentMethod} = readCustomer(database, String(purpose.userId))
  const intent = createIntent(database, {
    amount,
    currency,
    customerId,
    purpose: {...purpose, paymentId: newKey()},
  })
  return confirmIntent(database, intent, {offSession, paymentMethodId: paymentMethod?.id})
}

const describe = (
  database: Database,
  {amount = 0, currency}: Intent,
  purpose: Purpose,
): PaymentRecord => ({
  amountInCents: amount,
  communityId: purpose.communityId,
  communityName: readGroup(database, purpose.communityId)?.communityName,
  currency,
  eventId: purpose.eventId,
  eventName: purpose.eventName,
  id: purpose.paymentId,
  timestampPayment: Date.now(),
  type: purpose.type,
})

/** The news that ask somebody to pay. A membership's item may have told of something else since. */
function removeReminder(database: Database, {communityId, eventId, userId}: Purpose) {
  const subject = eventId ? `payment_${eventId}` : `membership_${communityId}`
  const path = `inbox/notifications/${userId}/${subject}`
  const type = database.read(`${path}/type`)
  const isOfDebt = type === 'Membership_PastDue' || type === 'Event_AttendedWithoutMembership'
  return type && (eventId || isOfDebt) ? {[path]: null} : {}
}

/** Nothing is owed any more. */
export const clearDebt = (database: Database, purpose: Purpose): Record<string, null> => ({
  ...removeReminder(database, purpose),
  [`inAppBadges/${purpose.userId}/incompletePayments/${purpose.paymentId}`]: null,
  [`stripe/incompletePayments/${purpose.userId}/${purpose.paymentId}`]: null,
})

/** Refused by a card, or left open on the bank's question: it can still be paid. */
export const isOpen = ({status}: Intent) =>
  status === 'requires_action' || status === 'requires_payment_method'

/** Takes back what is still open of a membership. */
export function cancelDebts(database: Database, subscriptionId: string) {
  const isOwed = (intent: Intent) =>
    isOpen(intent) && intent.purpose?.subscriptionId === subscriptionId
  for (const intent of findIntents(database, isOwed)) cancelIntent(database, intent)
}

/** The payment in the lists of both sides. */
export const recordPayment = (database: Database, intent: Intent, purpose: Purpose) => {
  const {communityId, paymentId, userId} = purpose
  const payment: PaymentRecord = {...describe(database, intent, purpose), payerUserId: userId}
  return {
    ...clearDebt(database, purpose),
    [`stripe/communityPayments/${communityId}/${paymentId}`]: payment,
    [`stripe/userPayments/${userId}/${paymentId}`]: payment,
  }
}

/** Money that was given back stands in both lists as a payment below zero. */
export const recordRefund = (database: Database, intent: Intent, purpose: Purpose) => {
  const {communityId, userId} = purpose
  const paymentId = newKey()
  const payment: PaymentRecord = {
    ...describe(database, intent, {...purpose, paymentId}),
    amountInCents: -(intent.amount ?? 0),
    payerUserId: userId,
    type: 'refund',
  }
  return {
    [`stripe/communityPayments/${communityId}/${paymentId}`]: payment,
    [`stripe/userPayments/${userId}/${paymentId}`]: payment,
  }
}

/** A refused charge that the person still owes, and can pay with another card. */
export const recordDebt = (database: Database, intent: Intent, purpose: Purpose) => {
  const {paymentId, userId} = purpose
  const path = `stripe/incompletePayments/${userId}/${paymentId}`
  const payment = describe(database, intent, purpose)
  return {
    [`inAppBadges/${userId}/incompletePayments/${paymentId}`]: true,
    [path]: {
      ...payment,
      // Another card that was refused makes it no newer: the list would move under the finger.
      timestampPayment:
        database.read<number>(`${path}/timestampPayment`) ?? payment.timestampPayment,
      paymentIntentClientSecret: intent.secret,
      paymentIntentId: intent.id,
    } satisfies IncompletePaymentRecord,
  }
}

export const isPaid = (database: Database, {paymentId, userId}: Purpose) =>
  database.read(`stripe/userPayments/${userId}/${paymentId}`) !== null
