/** An attached listener. While its initial data loads, a placeholder without `off` takes its place. */
export type ListenerEntry = {off?: () => void}
export type ListenerEntries = Partial<Record<string, ListenerEntry>>
export type ListenerRegistry<Kind extends string> = Record<Kind, ListenerEntries>

const sharedKinds = [
  'ACTIVE_COMMUNITY_MEMBER',
  'COMMUNITIES',
  'COMMUNITY_ADMIN_METRICS',
  'COMMUNITY_BENEFITS',
  'COMMUNITY_COLLAB_SETTINGS',
  'COMMUNITY_DELETIONS',
  'COMMUNITY_EVENT_CHATS',
  'COMMUNITY_EVENTS_V2',
  'COMMUNITY_HIDDEN_MEMBERS',
  'COMMUNITY_IMPRESSIONS',
  'COMMUNITY_INTERACTIONS',
  'COMMUNITY_MEMBER_FIELD_RESPONSES',
  'COMMUNITY_MEMBER_FIELD_SPEC',
  'COMMUNITY_MEMBER_METRICS',
  'COMMUNITY_MEMBER_METRICS_FOR_USER',
  'COMMUNITY_MEMBERS',
  'COMMUNITY_PER_USER_THREAD_STATE',
  'COMMUNITY_PROFILES',
  'COMMUNITY_PROSPECTS',
  'COMMUNITY_SHARED_THREAD_STATE',
  'COMMUNITY_THREADS',
  'DIRECT_CHAT_LOOKUP',
  'DOCUMENTS',
  'DOCUMENTS_COMMUNITY_DOCUMENTS',
  'ESIGN_DOCUMENTS',
  'ESIGNATURE_SUMMARY_FOR_GROUP',
  'ESIGNATURE_SUMMARY_FOR_USER',
  'EVENT',
  'EVENT_ATTENDANCE',
  'EVENT_ATTENDANCE_FOR_USER',
  'EVENT_NOTES',
  'EVENT_NOTES_FOR_USER',
  'EVENT_PAYMENTS',
  'EVENT_PAYMENTS_FOR_USER',
  'EVENT_READ_ACLS',
  'EVENTS_PAST',
  'GROUP_DISCOVERY_FEED',
  'IN_APP_BADGES',
  'INBOX_NOTIFICATIONS',
  'INBOX_NOTIFICATIONS_UPDATED',
  'MARKETPLACE_COMMUNITIES',
  'MARKETPLACE_MEMBERSHIPS',
  'MEDIA_UPLOADS',
  'MY_EVENTS',
  'MY_PAST_EVENTS',
  'NETWORK',
  'Notifications_InApp',
  'ONE_USER_CHAT_STATE',
  'PENDING_EVENTS_COLLABS',
  'PENDING_EVENTS_DRAFTS',
  'PHOTOS_COMMUNITY_ALBUMS',
  'PHOTOS_COMMUNITY_PHOTOS',
  'SHOPS_PRESENTATION',
  'SIGN_IN_EMAILS',
  'STORE_PRESENTATION',
  'STRIPE_ACCOUNTS',
  'STRIPE_COMMUNITY_METADATA',
  'STRIPE_COMMUNITY_PAYMENTS',
  'STRIPE_INCOMPLETE_PAYMENTS',
  'STRIPE_PAYOUT_PLACES',
  'STRIPE_SUBSCRIPTIONS_FOR_ACTIVE_USER',
  'STRIPE_SUBSCRIPTIONS_FOR_GROUP',
  'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLAN_ASSIGNMENTS_FOR_ACTIVE_USER',
  'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLAN_ASSIGNMENTS_FOR_GROUP',
  'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLAN_REQUESTS',
  'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLANS',
  'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_STATUS_FOR_ACTIVE_USER',
  'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_STATUS_FOR_GROUP',
  'STRIPE_SUBSCRIPTIONS_PAID_MEMBERSHIP_SETTINGS',
  'STRIPE_USER',
  'STRIPE_USER_PAYMENTS',
  'UNREAD_CHATS',
  'USER_CHAT_STATE_BENEFIT',
  'USER_CHAT_STATE_COMMUNITY',
  'USER_CHAT_STATE_DIRECT',
  'USER_CHAT_STATE_EVENT',
  'USER_CHAT_STATE_GROUP',
  'USER_CHAT_STATE_SUPPORT',
  'USER_EVENT_STATE',
  'USER_INTERACTIONS',
  'USER_PROFILES',
  'USER_SETTINGS',
  'USER_SETTINGS_NOTIFICATIONS',
] as const

const threadKinds = [
  'DELETIONS',
  'LINK_PREVIEWS',
  'MEMBERS',
  'MESSAGES',
  'POLLS',
  'PRIVATE_CHAT_PHOTOS',
  'REACTIONS',
  'REACTIONS_REMOVED',
  'SHARED_STATE',
  'UPDATES',
] as const

export type SharedListenerKind = (typeof sharedKinds)[number]
export type ThreadListenerKind = (typeof threadKinds)[number]

const emptyRegistry = <Kind extends string>(kinds: readonly Kind[]) =>
  Object.fromEntries(kinds.map(kind => [kind, {}])) as ListenerRegistry<Kind>

/** The active listeners, by kind, then by the id of the group, user or other record. */
export const Listeners = emptyRegistry(sharedKinds)

/** The active listeners of chats, by kind, then by thread id. */
export const ThreadListeners = emptyRegistry(threadKinds)

let currentSession = 0

/**
 * Returns a function that checks whether the user has not signed out since. Call it after asynchronous work,
 * whose results must not reach the next user.
 */
export const createSessionCheck = () => {
  const session = currentSession
  return () => currentSession === session
}

const cleanUp = <Kind extends string>(registry: ListenerRegistry<Kind>, kinds: readonly Kind[]) => {
  for (const kind of kinds) {
    const entries = registry[kind]
    registry[kind] = {}
    for (const entry of Object.values(entries)) entry?.off?.()
  }
}

/** Detaches all listeners, at sign-out. */
export const CleanUpAllSharedListeners = () => {
  currentSession += 1
  cleanUp(Listeners, sharedKinds)
  cleanUp(ThreadListeners, threadKinds)
}

export const CleanUpOneThreadListeners = (threadId: string) => {
  for (const kind of threadKinds) {
    const entry = ThreadListeners[kind][threadId]
    delete ThreadListeners[kind][threadId]
    entry?.off?.()
  }
}
