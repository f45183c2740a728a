/** Amounts are whole numbers of the currency's smallest unit; times are in milliseconds. */

export type CardRecord = {
  /** as the payment provider names it, for example "visa" */
  brand?: string
  country?: string
  expiresMonth?: number
  expiresYear?: number
  last4?: string
}

/** A saved card. Its details stand in `card`, or in the flat fields of older records. */
export type PaymentMethodRecord = {
  card?: CardRecord
  cardBrand?: string
  expiresMonth?: number
  expiresYear?: number
  id?: string
  last4?: string
  type?: string
}

/** When an admin lets one member's free trial end. */
export type FreeTrialOverrideRecord = {
  freeTrialEnd?: number
  /** counted from the day the member first joined */
  freeTrialNumDays?: number
}

/** A person as a customer of the payment provider. */
export type StripeUserRecord = {
  /** absent until the provider knows the person */
  customerId?: string
  /** by group id */
  freeTrialOverrides?: Record<string, FreeTrialOverrideRecord>
  id?: string
  /** by group id: the plan of the leader's invitation that brought the person there */
  invitedPlanIds?: Record<string, string>
  paymentMethod?: PaymentMethodRecord
  /** Products held without a subscription; only the keys matter. */
  provisionedProducts?: Record<string, unknown>
  testMode?: boolean
}

/** Where a group's money is paid out to. */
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

/** The account through which a group is paid. */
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
  /** Preferred over the receipt. */
  invoiceUrl?: string
  payerUserId?: string
  receiptUrl?: string
}

/** A charge that a person still owes. */
export type IncompletePaymentRecord = PaymentFields & {
  paymentIntentClientSecret?: string
  paymentIntentId?: string
}
