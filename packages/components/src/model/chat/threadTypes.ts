export const THREAD_TYPE_ANNOUNCEMENT = 'announcement'
/** The chat of one group benefit, whose id it shares. */
export const THREAD_TYPE_BENEFIT = 'chatBenefit'
/** A group topic. */
export const THREAD_TYPE_COMMUNITY = 'communityThread'
/** A group's chat beside its topics; a private one is for its participants only. */
export const THREAD_TYPE_COMMUNITY_V2 = 'chatCommunity'
export const THREAD_TYPE_DIRECT = 'chatDirect'
/** The older form of an event's chat. */
export const THREAD_TYPE_EVENT = 'eventThread'
/** The chat of one event, whose id it shares. */
export const THREAD_TYPE_EVENT_V2 = 'chatEvent'
/** A private chat of several people, outside any group. */
export const THREAD_TYPE_GROUP = 'chatGroup'
export const THREAD_TYPE_SUPPORT = 'support'

export const ChatSubType = {
  CONTACT: 'contact',
  EXCLUSIVE: 'exclusive',
  INVITE_ACCEPTED: 'inviteAccepted',
  /** for its participants only */
  PRIVATE: 'private',
} as const
export type ChatSubType = (typeof ChatSubType)[keyof typeof ChatSubType]

export const ThreadMemberType = {MEMBER: 'member', MODERATOR: 'moderator'} as const
export type ThreadMemberType = (typeof ThreadMemberType)[keyof typeof ThreadMemberType]

const oneOf = (...types: string[]) => {
  const known = new Set(types)
  return (threadType: string | undefined) => known.has(threadType ?? '')
}

/** An unknown type is none of these. */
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
  /** Kept under the thread's own id; the others are kept under their group. */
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
 * Where people's own states of such chats lie, by user id and thread id; '' for a type without any.
 * The answer holds slashes: it is joined to a path, never one of its ids.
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
