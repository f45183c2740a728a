/** Amounts are whole numbers of the currency's smallest unit; times are in milliseconds. */

export type CardRecord = {
  /** the payment provider's name for it, such as "visa" */
  brand?: string
  country?: string
  expiresMonth?: number
  expiresYear?: number
  last4?: string
}

/** A saved card. Older records have its details in the flat fields instead of `card`. */
export type PaymentMethodRecord = {
  card?: CardRecord
  cardBrand?: string
  expiresMonth?: number
  expiresYear?: number
  id?: string
  last4?: string
  type?: string
}

/** An admin's change to the end of a member's free trial. */
export type FreeTrialOverrideRecord = {
  freeTrialEnd?: number
  /** counted from the day the member first joined */
  freeTrialNumDays?: number
}

/** A user as a customer of the payment provider. */
export type StripeUserRecord = {
  /** absent until the customer is created */
  customerId?: string
  /** by group id */
  freeTrialOverrides?: Record<string, FreeTrialOverrideRecord>
  id?: string
  /** by group id: the plan of the leader's invitation that the user accepted */
  invitedPlanIds?: Record<string, string>
  paymentMethod?: PaymentMethodRecord
  /** Products granted without a subscription; only the keys matter. */
  provisionedProducts?: Record<string, unknown>
  testMode?: boolean
}

/** A bank account or card that receives a group's money. */
export type ExternalAccountRecord = {
  accountId?: string
  bankName?: string
  cardBrand?: string
  country?: string
  currency?: string
  expiresMonth?: number
  expiresYear?: number
  id?: string
  isDefault?: boolean
  last4?: string
  routingNumber?: string
  type?: 'bank_account' | 'card'
}

type StripeCapability = 'active' | 'inactive' | 'pending'

/** A group's account with the payment provider. */
export type StripeAccountRecord = {
  capabilities?: {cardPayments?: StripeCapability; transfers?: StripeCapability}
  country?: string
  externalAccounts?: Record<string, ExternalAccountRecord>
  id?: string
  testMode?: boolean
}

export const PaymentType = {
  DONATION: 'donation',
  EVENT_DONATION: 'eventContribution',
  EVENT_PAYMENT: 'eventPayment',
  GROUP_MEMBERSHIP: 'groupMembership',
  REFUND: 'refund',
  UNKNOWN: '',
} as const
export type PaymentType = (typeof PaymentType)[keyof typeof PaymentType]

type PaymentFields = {
  /** negative for a refund */
  amountInCents?: number
  communityId?: string
  communityName?: string
  /** Absent means "usd". */
  currency?: string
  eventId?: string
  eventName?: string
  id?: string
  timestampPayment?: number
  type?: PaymentType
}

export type PaymentRecord = PaymentFields & {
  /** Shown instead of the receipt. */
  invoiceUrl?: string
  payerUserId?: string
  receiptUrl?: string
}

/** An unpaid charge. */
export type IncompletePaymentRecord = PaymentFields & {
  paymentIntentClientSecret?: string
  paymentIntentId?: string
}
