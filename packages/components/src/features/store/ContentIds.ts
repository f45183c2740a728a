/** Well-known content whose loading the `ui` slice records. */
export const ContentIds = {USER_SUBSCRIPTIONS_COLLECTION: 'UserSubscriptions'} as const
