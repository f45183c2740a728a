/** Content whose loading state the `ui` slice stores. */
export const ContentIds = {
  PAYMENT_CUSTOMER: 'PaymentCustomer',
  USER_SUBSCRIPTIONS_COLLECTION: 'UserSubscriptions',
} as const
