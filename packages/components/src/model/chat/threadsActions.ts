import {createAction} from '@reduxjs/toolkit'
import type {
  ChatDeletion,
  MessageMentions,
  MessageRecord,
  PerUserThreadState,
  PollRecord,
  SharedThreadState,
  ThreadMember,
  ThreadRecord,
  ThreadUpdate,
  UserChatState,
} from './chatRecords'

type OfThread<Fields = unknown> = Fields & {threadId: string}

export const ACTION_ADD_MESSAGE_UNSORTED = createAction<
  OfThread<{
    incrementUnreadCount?: boolean
    /** This device's own copy, before the back end has stored the message. */
    isLocal?: boolean
    message: MessageRecord
    messageId: string
  }>
>('threads/ACTION_ADD_MESSAGE_UNSORTED')

/** A page of stored messages, by key. */
export const ACTION_BULK_ADD_MESSAGES = createAction<
  OfThread<{
    messages: Record<string, MessageRecord>
    /** There may be messages between the held ones and these: the held ones are to be read again. */
    replacesOlder?: boolean
    unreadMessageTimestamps: number[]
  }>
>('threads/ACTION_BULK_ADD_MESSAGES')

/** The first page has come: what is held from earlier runs may shrink. */
export const ACTION_COMPACT_THREAD = createAction<OfThread>('threads/ACTION_COMPACT_THREAD')

/** Leaves the author and the time of a message. */
export const ACTION_DELETE_MESSAGE = createAction<OfThread<{messageId: string}>>(
  'threads/ACTION_DELETE_MESSAGE',
)

/** Leaves nothing of a message that was never stored. */
export const ClearMessage = createAction<OfThread<{messageId: string}>>('threads/ClearMessage')

/** The upload with this id has failed and is not to be tried again. */
export const ACTION_REMOVE_MEDIA_FROM_MESSAGE = createAction<
  OfThread<{assetId: string; messageId: string}>
>('threads/ACTION_REMOVE_MEDIA_FROM_MESSAGE')

export const ACTION_ADD_THREAD_UPDATE = createAction<
  OfThread<{update: ThreadUpdate; updateId: string}>
>('threads/ACTION_ADD_THREAD_UPDATE')

export const ACTION_BULK_ADD_THREAD_UPDATE = createAction<
  OfThread<{updates: [updateId: string, update: ThreadUpdate][]}>
>('threads/ACTION_BULK_ADD_THREAD_UPDATE')

/** Some fields of a conversation; one that is given without a value is cleared. */
export const ACTION_UPDATE_THREAD = createAction<
  OfThread<{communityId: string; thread: ThreadRecord}>
>('threads/ACTION_UPDATE_THREAD')

export const ACTION_REMOVE_THREAD = createAction<OfThread<{communityId?: string}>>(
  'threads/ACTION_REMOVE_THREAD',
)

/** The payload is the id of a group that the person no longer belongs to. */
export const GroupThreadsRemoved = createAction<string>('threads/GroupThreadsRemoved')

/** The person has left: until they open the chat again, nothing brings it back. */
export const ACTION_LEAVE_THREAD = createAction<OfThread>('threads/ACTION_LEAVE_THREAD')

export const ACTION_SET_THREAD_STATE = createAction<OfThread<{joined: boolean}>>(
  'threads/ACTION_SET_THREAD_STATE',
)

/** The payload is the id of a chat that stays visible to its group or event. */
export const UserLeftChat = createAction<string>('threads/UserLeftChat')

export const ThreadStateLoaded = createAction<
  OfThread<{chatState: UserChatState; userId?: string}>
>('threads/ThreadStateLoaded')

export const UserChatStateBatchLoaded = createAction<{
  chatStates: Record<string, UserChatState>
  userId: string
}>('threads/UserChatStateBatchLoaded')

/** All chats of a type that hold something unread. */
export const UnreadChatsLoaded = createAction<{
  chats: Record<string, UserChatState>
  threadType: string
  userId: string
}>('threads/UnreadChatsLoaded')

export const ACTION_THREAD_STATE_PER_USER_UPDATED = createAction<
  OfThread<{threadState: PerUserThreadState}>
>('threads/ACTION_THREAD_STATE_PER_USER_UPDATED')

export const ACTION_BULK_THREAD_STATE_PER_USER_UPDATED = createAction<
  [threadId: string, threadState: PerUserThreadState][]
>('threads/ACTION_BULK_THREAD_STATE_PER_USER_UPDATED')

export const ACTION_THREAD_STATE_SHARED_UPDATED = createAction<
  OfThread<{threadState: SharedThreadState}>
>('threads/ACTION_THREAD_STATE_SHARED_UPDATED')

export const ACTION_BULK_THREAD_STATE_SHARED_UPDATED = createAction<
  [threadId: string, threadState: SharedThreadState][]
>('threads/ACTION_BULK_THREAD_STATE_SHARED_UPDATED')

export const ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP = createAction<OfThread<{timestamp: number}>>(
  'threads/ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP',
)

export const ACTION_UPDATE_THREAD_MEMBERS = createAction<
  OfThread<{members?: Record<string, ThreadMember>}>
>('threads/ACTION_UPDATE_THREAD_MEMBERS')

/** The person has looked at what the conversation's details tell. */
export const ACTION_UPDATE_THREAD_INFO_LAST_VIEWED_TIMESTAMP = createAction<
  OfThread<{timestamp: number}>
>('threads/ACTION_UPDATE_THREAD_INFO_LAST_VIEWED_TIMESTAMP')

export const ACTION_THREAD_DELETIONS_LOADED = createAction<
  OfThread<{deletions: Record<string, ChatDeletion>}>
>('threads/ACTION_THREAD_DELETIONS_LOADED')

/** All the person's direct chats, by the other person's id. */
export const ACTION_STORE_PRIVATE_CHAT_LOOKUPS = createAction<{
  chatLookups: Record<string, string>
}>('threads/ACTION_STORE_PRIVATE_CHAT_LOOKUPS')

/** Opens a chat above the one that is open, which comes back after it. */
export const ACTION_PUSH_THREAD = createAction<OfThread>('threads/ACTION_PUSH_THREAD')

export const ACTION_POP_THREAD = createAction('threads/ACTION_POP_THREAD')

/** Opens a chat and forgets the ones beneath it. */
export const ACTION_SET_CURRENT_THREAD = createAction<OfThread>('threads/ACTION_SET_CURRENT_THREAD')

/** The next page, or its failure, ends it. */
export const ACTION_START_LOADING_MORE_MESSAGES = createAction(
  'threads/ACTION_START_LOADING_MORE_MESSAGES',
)

export const LoadingMoreMessagesFailed = createAction('threads/LoadingMoreMessagesFailed')

export const ACTION_STORE_MESSAGE_DRAFT = createAction<
  OfThread<{mentions?: MessageMentions; message: string}>
>('threads/ACTION_STORE_MESSAGE_DRAFT')

export const ChatPollLoaded =
  createAction<OfThread<{poll: PollRecord; pollId: string}>>('threads/ChatPollLoaded')

export const UpdatePollVoteCount = createAction<
  OfThread<{optionId: string; pollId: string; vote: boolean}>
>('threads/UpdatePollVoteCount')

export const CommunityBenefitsLoaded = createAction<{
  benefits: {benefitId: string; lastMessageAt?: number; name?: string}[]
  communityId: string
}>('threads/CommunityBenefitsLoaded')

/** The payload is the id of a support chat to pin, or to unpin. */
export const ACTION_PIN_SUPPORT_CHAT = createAction<string>('threads/ACTION_PIN_SUPPORT_CHAT')
