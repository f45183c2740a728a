/** Well-known content whose loading the `ui` slice records. */
export const ContentIds = {
  PAYMENT_CUSTOMER: 'PaymentCustomer',
  USER_SUBSCRIPTIONS_COLLECTION: 'UserSubscriptions',
} as const
