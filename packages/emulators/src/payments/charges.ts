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

/**
 * Data that every payment intent carries, like Stripe's metadata. Each area adds what it needs when the
 * payment succeeds.
 */
export type Purpose = {
  communityId: string
  eventId?: string
  eventName?: string
  paymentId: string
  type: 'eventPayment' | 'groupMembership'
  userId: string
}

/** The purpose of an intent, or null if it has another type. */
export const purposeOf = <AreaPurpose extends Purpose>(
  intent: Intent,
  type: AreaPurpose['type'],
) => (intent.purpose?.type === type ? (intent.purpose as AreaPurpose) : null)

/**
 * Charges a user's saved card. The area handles the result when the intent changes, which can be later if the
 * bank asks for authentication.
 */
export function chargeSavedCard<AreaPurpose extends Purpose>(
  database: Database,
  {
    amount,
    currency,
    offSession,
    ...purpose
  }: Omit<AreaPurpose, 'paymentId'> & {amount: number; currency: string; offSession: boolean},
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

const toPaymentRecord = (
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

/**
 * Returns the change that removes the Activity item that asks the user to pay. A membership's item may have
 * been replaced by another notice since.
 */
function buildReminderRemoval(database: Database, {communityId, eventId, userId}: Purpose) {
  const subject = eventId ? `payment_${eventId}` : `membership_${communityId}`
  const path = `inbox/notifications/${userId}/${subject}`
  const type = database.read(`${path}/type`)
  const isOfDebt = type === 'Membership_PastDue' || type === 'Event_AttendedWithoutMembership'
  return type && (eventId || isOfDebt) ? {[path]: null} : {}
}

/** Returns the changes that remove a debt and its reminder. */
export const buildDebtRemoval = (database: Database, purpose: Purpose): Record<string, null> => ({
  ...buildReminderRemoval(database, purpose),
  [`inAppBadges/${purpose.userId}/incompletePayments/${purpose.paymentId}`]: null,
  [`stripe/incompletePayments/${purpose.userId}/${purpose.paymentId}`]: null,
})

/** Whether the intent was declined or is waiting for authentication, and can still be paid. */
export const isOpen = ({status}: Intent) =>
  status === 'requires_action' || status === 'requires_payment_method'

/** Cancels the unpaid payments of a subscription. */
export function cancelDebts(database: Database, subscriptionId: string) {
  const isOpenPayment = (intent: Intent) =>
    isOpen(intent) && intent.purpose?.subscriptionId === subscriptionId
  for (const intent of findIntents(database, isOpenPayment)) cancelIntent(database, intent)
}

/** Returns the changes that record a payment for the user and for the group. */
export const buildPaymentChanges = (database: Database, intent: Intent, purpose: Purpose) => {
  const {communityId, paymentId, userId} = purpose
  const payment: PaymentRecord = {
    ...toPaymentRecord(database, intent, purpose),
    payerUserId: userId,
  }
  return {
    ...buildDebtRemoval(database, purpose),
    [`stripe/communityPayments/${communityId}/${paymentId}`]: payment,
    [`stripe/userPayments/${userId}/${paymentId}`]: payment,
  }
}

/** Records refunds for the user and for the group, as payments with a negative amount. */
export function recordRefund(database: Database, intent: Intent) {
  const {refundedAmount = 0} = intent
  const purpose = intent.purpose as Purpose | undefined
  if (!purpose || refundedAmount === 0) return
  const {communityId, userId} = purpose
  const recordedPath = `recordedRefunds/${purpose.paymentId}`
  const recordedAmount = database.readNumber(recordedPath)
  if (refundedAmount === recordedAmount) return
  const paymentId = newKey()
  const payment: PaymentRecord = {
    ...toPaymentRecord(database, intent, {...purpose, paymentId}),
    amountInCents: recordedAmount - refundedAmount,
    payerUserId: userId,
    type: 'refund',
  }
  database.write({
    [recordedPath]: refundedAmount,
    [`stripe/communityPayments/${communityId}/${paymentId}`]: payment,
    [`stripe/userPayments/${userId}/${paymentId}`]: payment,
  })
}

/** Returns the changes that record a declined charge as a debt, which the user can pay with another card. */
export const buildDebtChanges = (database: Database, intent: Intent, purpose: Purpose) => {
  const {paymentId, userId} = purpose
  const path = `stripe/incompletePayments/${userId}/${paymentId}`
  const payment = toPaymentRecord(database, intent, purpose)
  return {
    [`inAppBadges/${userId}/incompletePayments/${paymentId}`]: true,
    [path]: {
      ...payment,
      // Keeps the date if another card is declined, so that the item doesn't move in the list.
      timestampPayment:
        database.read<number>(`${path}/timestampPayment`) ?? payment.timestampPayment,
      paymentIntentClientSecret: intent.secret,
      paymentIntentId: intent.id,
    } satisfies IncompletePaymentRecord,
  }
}

export const isPaid = (database: Database, {paymentId, userId}: Purpose) =>
  database.read(`stripe/userPayments/${userId}/${paymentId}`) !== null
