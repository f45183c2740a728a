import {ServiceKeys} from '@/config/settings'

/** Why a payment is incomplete. @public */
export const IncompletePaymentReason = {
  EVENT_ATTENDANCE: 'eventAttendance',
  REQUIRES_PAYMENT_METHOD: 'requiresPaymentMethod',
  UNKNOWN: '',
} as const

/** The payment provider's ids of products sold to groups. @public */
export const StripeProductId = {ZORVI_PREMIUM: ServiceKeys.STRIPE_PREMIUM_PRODUCT_ID}
