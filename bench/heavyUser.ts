/*
 * Builds a large, fully predictable app state and the reducers and actions to go with it. All
 * records are derived from a running number, so chats, messages and profiles refer to each other
 * without a lookup. createHeavyState makes the state, heavyReducers turns parts of it into
 * reducers, and messageArrived makes an action that follows the same numbering.
 */
import {createReducer} from '@reduxjs/toolkit'
import {ReactionsReducer} from '../packages/components/src/model/chat/reactions/reactionsSlice.ts'
import {ThreadsReducer} from '../packages/components/src/model/chat/store/threadsSlice.ts'
import {initialThreadsState} from '../packages/components/src/model/chat/store/threadsState.ts'
import {ACTION_ADD_MESSAGE_UNSORTED} from '../packages/components/src/model/chat/threadsActions.ts'

/** Approximate state of a member of many groups after a year. */
const heavyUser = {chats: 400, events: 2_000, messages: 60_000, profiles: 8_000}

/**
 * Owners repeat after 8,000 ids, the same number as heavyUser.profiles, so each message has an
 * owner with a profile. Change both numbers together.
 */
const message = (id: number) => ({
  createdAt: 1_790_000_000_000 + id * 1000,
  key: `-Nm${id}`,
  content: `Shall we meet at the north gate at ${id % 12}? I can bring water and a map for all.`,
  ownerId: `user-${id % 8_000}`,
})

const profile = (id: number) => ({
  bio: 'Runs in the morning and cooks in the evening. Ask me about the lake.',
  fullName: `Member Number ${id}`,
  id: `user-${id}`,
  profilePictureLowRes: {url: `https://cdn.example/profiles/${id}/low.jpg`},
})

const event = (id: number) => ({
  communityId: `group-${id % 20}`,
  description: 'We start slowly and end with a picnic. Bring good shoes. '.repeat(4),
  name: `Walk ${id}`,
  startTimestamp: 1_790_000_000_000 + id * 1000,
})

const table = <Value>(count: number, key: string, value: (id: number) => Value) =>
  Object.fromEntries(Array.from({length: count}, (_, id) => [`${key}-${id}`, value(id)]))

/**
 * Deals the messages out to the chats in turn: message 401 belongs to chat-1, and 60,000 messages
 * give each of the 400 chats 150.
 */
const threadIdOf = (messageId: number) => `chat-${messageId % heavyUser.chats}`

export const createHeavyState = (messages = heavyUser.messages) => {
  const messagesByChat: Record<string, Record<string, ReturnType<typeof message>>> = {}
  // The first message of a chat creates its record. With fewer messages than chats, the remaining
  // chats have no entry here, though they are still listed in FIELD_THREADS.
  for (let id = 0; id < messages; id++)
    (messagesByChat[threadIdOf(id)] ??= {})[`-Nm${id}`] = message(id)
  const perChat = <Value>(value: (id: number) => Value) => table(heavyUser.chats, 'chat', value)
  return {
    events: {events: table(heavyUser.events, 'event', event)},
    threads: {
      ...initialThreadsState,
      FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: perChat(id => id),
      FIELD_THREAD_MESSAGES: messagesByChat,
      FIELD_THREADS: perChat(id => ({name: `Chat ${id}`, threadType: 'chatGroup'})),
      threadLoadedMessagesLatestTimestamp: perChat(id => id),
      threadMostRecentContributorUserIds: perChat(id => [`user-${id}`]),
      threadUnreadMessages: perChat(() => 0),
    },
    userProfiles: {FIELD_USER_PROFILES: table(heavyUser.profiles, 'user', profile)},
  }
}

type HeavyState = ReturnType<typeof createHeavyState>

/**
 * An id below the number of messages in the state repeats an existing key. To add a new message to
 * the full state, start at 60,000, which lands in chat-0.
 */
export const messageArrived = (id: number) =>
  ACTION_ADD_MESSAGE_UNSORTED({
    incrementUnreadCount: true,
    message: message(id),
    messageId: `-Nm${id}`,
    threadId: threadIdOf(id),
  })

/**
 * Events and profiles have no case reducers, so they keep the given state through every action.
 * The threads of the given state aren't used here: ThreadsReducer begins with its own initial
 * state unless the store receives another one.
 */
export const heavyReducers = (state: HeavyState) => ({
  events: createReducer(state.events, () => undefined),
  reactions: ReactionsReducer,
  threads: ThreadsReducer,
  userProfiles: createReducer(state.userProfiles, () => undefined),
})
