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
    /** The local copy of a message that isn't stored yet. */
    isLocal?: boolean
    message: MessageRecord
    messageId: string
  }>
>('threads/ACTION_ADD_MESSAGE_UNSORTED')

/** A page of stored messages by id. */
export const ACTION_BULK_ADD_MESSAGES = createAction<
  OfThread<{
    messages: Record<string, MessageRecord>
    /**
     * There may be missing messages before this page, so older ones are dropped and loaded again
     * later.
     */
    replacesOlder?: boolean
    unreadMessageTimestamps: number[]
  }>
>('threads/ACTION_BULK_ADD_MESSAGES')

/**
 * Removes old messages from the store if there are many. Dispatched after the first page is loaded.
 */
export const ACTION_COMPACT_THREAD = createAction<OfThread>('threads/ACTION_COMPACT_THREAD')

/** Replaces a message with a tombstone that keeps author and time. */
export const ACTION_DELETE_MESSAGE = createAction<OfThread<{messageId: string}>>(
  'threads/ACTION_DELETE_MESSAGE',
)

/** Removes a message that was never stored. */
export const ClearMessage = createAction<OfThread<{messageId: string}>>('threads/ClearMessage')

/** Removes media whose upload has failed and won't be retried. */
export const ACTION_REMOVE_MEDIA_FROM_MESSAGE = createAction<
  OfThread<{assetId: string; messageId: string}>
>('threads/ACTION_REMOVE_MEDIA_FROM_MESSAGE')

export const ACTION_ADD_THREAD_UPDATE = createAction<
  OfThread<{update: ThreadUpdate; updateId: string}>
>('threads/ACTION_ADD_THREAD_UPDATE')

export const ACTION_BULK_ADD_THREAD_UPDATE = createAction<
  OfThread<{updates: [updateId: string, update: ThreadUpdate][]}>
>('threads/ACTION_BULK_ADD_THREAD_UPDATE')

/** Updates the given fields of a conversation. Fields with the value undefined are cleared. */
export const ACTION_UPDATE_THREAD = createAction<
  OfThread<{communityId: string; thread: ThreadRecord}>
>('threads/ACTION_UPDATE_THREAD')

export const ACTION_REMOVE_THREAD = createAction<OfThread<{communityId?: string}>>(
  'threads/ACTION_REMOVE_THREAD',
)

/** The payload is the id of a group that the user no longer belongs to. */
export const GroupThreadsRemoved = createAction<string>('threads/GroupThreadsRemoved')

/** The user has left the chat. It stays hidden until they open it again. */
export const ACTION_LEAVE_THREAD = createAction<OfThread>('threads/ACTION_LEAVE_THREAD')

export const ACTION_SET_THREAD_STATE = createAction<OfThread<{joined: boolean}>>(
  'threads/ACTION_SET_THREAD_STATE',
)

/**
 * The user has left a chat that they can still read as a member of its group or event. The payload
 * is its id.
 */
export const UserLeftChat = createAction<string>('threads/UserLeftChat')

export const ThreadStateLoaded = createAction<
  OfThread<{chatState: UserChatState; userId?: string}>
>('threads/ThreadStateLoaded')

export const UserChatStateBatchLoaded = createAction<{
  chatStates: Record<string, UserChatState>
  userId: string
}>('threads/UserChatStateBatchLoaded')

/** All chats of a type with unread messages. */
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

/** The user has viewed the conversation's details. */
export const ACTION_UPDATE_THREAD_INFO_LAST_VIEWED_TIMESTAMP = createAction<
  OfThread<{timestamp: number}>
>('threads/ACTION_UPDATE_THREAD_INFO_LAST_VIEWED_TIMESTAMP')

export const ACTION_THREAD_DELETIONS_LOADED = createAction<
  OfThread<{deletions: Record<string, ChatDeletion>}>
>('threads/ACTION_THREAD_DELETIONS_LOADED')

/** Ids of all direct chats of the user, by the other user's id. */
export const ACTION_STORE_PRIVATE_CHAT_LOOKUPS = createAction<{
  chatLookups: Record<string, string>
}>('threads/ACTION_STORE_PRIVATE_CHAT_LOOKUPS')

/** Opens a chat in front of the current one. */
export const ACTION_PUSH_THREAD = createAction<OfThread>('threads/ACTION_PUSH_THREAD')

export const ACTION_POP_THREAD = createAction('threads/ACTION_POP_THREAD')

/** Opens a chat and clears the stack of previous ones. */
export const ACTION_SET_CURRENT_THREAD = createAction<OfThread>('threads/ACTION_SET_CURRENT_THREAD')

/** Loading ends with the next page or with `LoadingMoreMessagesFailed`. */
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

/** Pins or unpins a support chat. The payload is its id. */
export const ACTION_PIN_SUPPORT_CHAT = createAction<string>('threads/ACTION_PIN_SUPPORT_CHAT')
