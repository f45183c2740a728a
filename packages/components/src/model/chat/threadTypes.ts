export const THREAD_TYPE_ANNOUNCEMENT = 'announcement'
/** The chat of a group benefit; both have the same id. */
export const THREAD_TYPE_BENEFIT = 'chatBenefit'
/** A group topic. */
export const THREAD_TYPE_COMMUNITY = 'communityThread'
/** A group's chat other than topics. With sub type "private" only for its participants. */
export const THREAD_TYPE_COMMUNITY_V2 = 'chatCommunity'
export const THREAD_TYPE_DIRECT = 'chatDirect'
/** An event's chat in the older format. */
export const THREAD_TYPE_EVENT = 'eventThread'
/** The chat of an event; both have the same id. */
export const THREAD_TYPE_EVENT_V2 = 'chatEvent'
/** A private chat of several users that belongs to no group. */
export const THREAD_TYPE_GROUP = 'chatGroup'
export const THREAD_TYPE_SUPPORT = 'support'

export const ChatSubType = {
  CONTACT: 'contact',
  EXCLUSIVE: 'exclusive',
  INVITE_ACCEPTED: 'inviteAccepted',
  /** Only for its participants. */
  PRIVATE: 'private',
} as const
export type ChatSubType = (typeof ChatSubType)[keyof typeof ChatSubType]

export const ThreadMemberType = {MEMBER: 'member', MODERATOR: 'moderator'} as const
export type ThreadMemberType = (typeof ThreadMemberType)[keyof typeof ThreadMemberType]

const oneOf = (...types: string[]) => {
  const expected = new Set(types)
  return (threadType: string | undefined) => expected.has(threadType ?? '')
}

/** All checks return false for unknown types. */
export const ThreadTypeUtils = {
  IsCommunityBased: oneOf(
    THREAD_TYPE_ANNOUNCEMENT,
    THREAD_TYPE_BENEFIT,
    THREAD_TYPE_COMMUNITY,
    THREAD_TYPE_COMMUNITY_V2,
    THREAD_TYPE_EVENT,
    THREAD_TYPE_EVENT_V2,
  ),
  IsEvent: oneOf(THREAD_TYPE_EVENT, THREAD_TYPE_EVENT_V2),
  IsFeatureBased: oneOf(THREAD_TYPE_BENEFIT, THREAD_TYPE_EVENT, THREAD_TYPE_EVENT_V2),
  IsPrivate: oneOf(THREAD_TYPE_DIRECT, THREAD_TYPE_GROUP, THREAD_TYPE_SUPPORT),
  /** Stored by thread id; other types are stored by group id. */
  UsesChatCollections: oneOf(
    THREAD_TYPE_BENEFIT,
    THREAD_TYPE_COMMUNITY_V2,
    THREAD_TYPE_DIRECT,
    THREAD_TYPE_EVENT,
    THREAD_TYPE_EVENT_V2,
    THREAD_TYPE_GROUP,
    THREAD_TYPE_SUPPORT,
  ),
}

const userChatStates: Record<string, string> = {
  [THREAD_TYPE_BENEFIT]: 'benefit',
  [THREAD_TYPE_DIRECT]: 'direct',
  [THREAD_TYPE_EVENT_V2]: 'event',
  [THREAD_TYPE_GROUP]: 'group',
  [THREAD_TYPE_SUPPORT]: 'support',
}

/**
 * The database path of users' chat states for a type, to which user id and thread id are added; ''
 * if the type has none. Contains slashes, so don't pass it to `databasePath` as an id.
 */
export const GetUserChatStateCollection = ({
  chatType,
  communityId = '',
}: {
  chatType: string
  communityId?: string
}) => {
  if (chatType === THREAD_TYPE_COMMUNITY_V2) {
    return communityId && `userChatState/community/${communityId}`
  }
  const collection = userChatStates[chatType]
  return collection ? `userChatState/${collection}` : ''
}
