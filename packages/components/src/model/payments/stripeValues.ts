import {ServiceKeys} from '@/config/settings'

/** What keeps a payment from being complete. @public */
export const IncompletePaymentReason = {
  EVENT_ATTENDANCE: 'eventAttendance',
  REQUIRES_PAYMENT_METHOD: 'requiresPaymentMethod',
  UNKNOWN: '',
} as const

/** The payment provider's ids of what is sold to groups. @public */
export const StripeProductId = {ZORVI_PREMIUM: ServiceKeys.STRIPE_PREMIUM_PRODUCT_ID}
