import {CommunitiesReducer} from '@/model/groups/communitiesSlice'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import type {ThreadRecord} from './chatRecords'
import {initialThreadsState, type ThreadsState} from './store/threadsState'
import {selectUnreadPrivateChats} from './threadsSelectors'
import {
  JoinedActiveThreadsSelector,
  JoinedInactiveThreadsSelector,
  selectActiveNotJoinedTopics,
  selectInactiveNotJoinedTopics,
  SortedSupportChatsSelector,
} from './topicLists'

const now = Date.UTC(2026, 5, 15, 12)
const hoursAgo = (hours: number) => now - hours * 60 * 60_000
const daysAgo = (days: number) => hoursAgo(24 * days)

type Chat = {
  createdAt?: number
  id: string
  isJoined?: boolean
  lastAt?: number
  type?: string
  unread?: number
}

beforeEach(() => jest.useFakeTimers({now}))
afterEach(() => jest.useRealTimers())

const stateOf = (chats: Chat[], fields: Partial<ThreadsState> = {}) => {
  const per = <Value>(value: (chat: Chat) => Value | undefined) =>
    Object.fromEntries(
      chats.flatMap(chat => {
        const found = value(chat)
        return found === undefined ? [] : [[chat.id, found]]
      }),
    )
  const threads: ThreadsState = {
    ...initialThreadsState,
    FIELD_COMMUNITY_THREAD_IDS: {g: per(() => true)},
    FIELD_THREAD_JOIN_STATE: per(({isJoined}) => isJoined),
    FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: per(({lastAt}) => lastAt),
    FIELD_THREADS: per(({createdAt, id, type = 'communityThread'}): ThreadRecord => ({
      communityId: 'g',
      creationTimestamp: createdAt,
      threadId: id,
      threadType: type,
    })),
    threadUnreadMessages: per(({unread}) => unread),
    ...fields,
  }
  return {communities: CommunitiesReducer(undefined, ActiveCommunityChanged('g')), threads}
}

const ids = (threads: ThreadRecord[]) => threads.map(({threadId}) => threadId).join(' ')

it('lists the first four joined topics as active, and others only if recently active or unread', () => {
  const chats: Chat[] = [1, 2, 3, 4, 5, 6].map(id => ({
    id: `silent${id}`,
    isJoined: true,
    lastAt: daysAgo(90 + id),
  }))
  const state = stateOf([
    ...chats,
    {id: 'unread', isJoined: true, lastAt: daysAgo(200), unread: 1},
    {id: 'news', isJoined: true, lastAt: now, type: 'announcement'},
  ])
  expect(ids(JoinedActiveThreadsSelector(state))).toBe('silent1 silent2 silent3 silent4 unread')
  expect(ids(JoinedInactiveThreadsSelector(state))).toBe('silent5 silent6')
})

it.each<[string, Chat, string]>([
  ['for 47 hours after the last message', {id: 'e', lastAt: hoursAgo(47)}, 'e'],
  ['not after 48 hours', {id: 'e', lastAt: hoursAgo(48)}, ''],
  ['after 48 hours if unread', {id: 'e', lastAt: hoursAgo(48), unread: 1}, 'e'],
  ['not without messages', {id: 'e', unread: 1}, ''],
])("an event's chat is listed %s", (_, chat, expected) => {
  const state = stateOf([{...chat, isJoined: true, type: 'chatEvent'}])
  expect(ids(JoinedActiveThreadsSelector(state))).toBe(expected)
  expect(ids(JoinedInactiveThreadsSelector(state))).toBe('')
})

it('selects other active topics by last activity, or by age if there was none', () => {
  const state = stateOf([
    {createdAt: daysAgo(10), id: 'new'},
    {createdAt: daysAgo(10), id: 'silent', lastAt: daysAgo(40)},
    {id: 'groupChat', lastAt: daysAgo(1), type: 'chatCommunity'},
  ])
  expect(ids(selectActiveNotJoinedTopics(state))).toBe('groupChat new')
  expect(ids(selectInactiveNotJoinedTopics(state))).toBe('silent')
})

it('sorts pinned support chats first', () => {
  const chats = [
    {id: 'a', lastAt: 1},
    {id: 'b', lastAt: 5},
    {id: 'c', lastAt: 3},
  ].map(chat => ({...chat, type: 'support'}))
  const state = stateOf(chats, {pinnedSupportChats: {a: true, c: true}})
  expect(ids(SortedSupportChatsSelector(state))).toBe('c a b')
})

it('keeps the same list while its items are the same, and adds up unread counts', () => {
  const state = stateOf([{id: 'a', isJoined: true, lastAt: now}], {unreadDirectChats: 2})
  const later = {
    ...state,
    threads: {
      ...state.threads,
      FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: {a: now + 1},
      unreadSupportChats: 1,
    },
  }
  expect(JoinedActiveThreadsSelector(later)).toBe(JoinedActiveThreadsSelector(state))
  expect(selectUnreadPrivateChats(later)).toBe(3)
})
