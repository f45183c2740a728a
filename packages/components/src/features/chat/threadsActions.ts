import {createAction} from '@reduxjs/toolkit'

export type ChatStateTimes = {lastActivityTimestamp?: number; lastReadTimestamp?: number}

type MessageWithMedia = {media?: Record<string, {url?: string}>}

export const ACTION_ADD_MESSAGE_UNSORTED = createAction<{
  incrementUnreadCount?: boolean
  message: MessageWithMedia
  messageId: string
  threadId: string
}>('threads/ACTION_ADD_MESSAGE_UNSORTED')

export const ACTION_COMPACT_THREAD = createAction<{threadId: string}>(
  'threads/ACTION_COMPACT_THREAD',
)

export const ThreadStateLoaded = createAction<{chatState: ChatStateTimes; threadId: string}>(
  'threads/ThreadStateLoaded',
)

/** Opens a chat above the one that is open, which comes back after it. */
export const ACTION_PUSH_THREAD = createAction<{threadId: string}>('threads/ACTION_PUSH_THREAD')

/** Opens a chat and forgets the ones beneath it. */
export const ACTION_SET_CURRENT_THREAD = createAction<{threadId: string}>(
  'threads/ACTION_SET_CURRENT_THREAD',
)
