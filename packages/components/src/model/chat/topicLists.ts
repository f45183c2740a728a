import {createSelector} from '@reduxjs/toolkit'
import {shallowEqual} from 'react-redux'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {DAY, HOUR} from '@/model/time/durations'
import type {ThreadRecord} from './chatRecords'
import {isActiveInLastMonth} from './chatTimes'
import {
  AllCommunityThreadIdsSelector,
  AllSupportChatsSelector,
  AllThreadJoinStatesSelector,
  AllThreadLastActivityTimestampsSelector,
  AllThreadsSelector,
  selectPinnedSupportChats,
  selectThreadNumUnreadMessages,
} from './threadsSelectors'
import {THREAD_TYPE_COMMUNITY, THREAD_TYPE_COMMUNITY_V2, ThreadTypeUtils} from './threadTypes'

/** This many topics are always listed as active, however old their last message is. */
const minActiveTopics = 4

type Times = Record<string, number>
type Communities = Pick<CommunitiesRootState, 'communities'>

const getId = ({threadId = ''}: ThreadRecord) => threadId
const isFeatureThread = ({threadType}: ThreadRecord) => ThreadTypeUtils.IsFeatureBased(threadType)

/** Chats of events and benefits are active for two days after their last message. */
const isActiveFeatureThread = (
  thread: ThreadRecord,
  time: number,
  {now, unreadCount}: {now: number; unreadCount: number},
) => isFeatureThread(thread) && (unreadCount > 0 || now - time < 2 * DAY)

/**
 * An input that changes every hour, so that memoized lists drop topics that have become inactive.
 */
const selectHour = () => Math.floor(Date.now() / HOUR) * HOUR

const getLastActivity = (thread: ThreadRecord, times: Times) =>
  Math.max(thread.creationTimestamp ?? 0, times[getId(thread)] ?? 0)

// Keeps the same array while its items are the same, to avoid rerenders.
const reuseEqualResult = {memoizeOptions: {resultEqualityCheck: shallowEqual}}

// Uses the group's thread ids, to avoid filtering thousands of private chats.
const selectThreadsOfGroup = createSelector(
  [
    AllThreadsSelector,
    AllCommunityThreadIdsSelector,
    (state: Communities) => selectActiveCommunityId(state),
  ],
  (threads, communityThreadIds, activeId) =>
    Object.keys(communityThreadIds[activeId] ?? {}).flatMap(threadId => threads[threadId] ?? []),
  reuseEqualResult,
)

const selectGroupChats = createSelector(
  [selectThreadsOfGroup, (state: Communities) => selectActiveCommunityId(state)],
  (threads, activeId) =>
    threads.filter(
      ({communityId, threadType}) =>
        threadType === THREAD_TYPE_COMMUNITY_V2 && communityId === activeId,
    ),
  reuseEqualResult,
)

const selectTopicsAndFeatureChats = createSelector(
  selectThreadsOfGroup,
  threads =>
    threads.filter(
      thread => thread.threadType === THREAD_TYPE_COMMUNITY || isFeatureThread(thread),
    ),
  reuseEqualResult,
)

const selectAllTopics = createSelector(
  [selectTopicsAndFeatureChats, selectGroupChats, AllThreadLastActivityTimestampsSelector],
  (topics, groupChats, times) => {
    const isEmptyFeatureChat = (thread: ThreadRecord) =>
      isFeatureThread(thread) && !times[getId(thread)]
    return [...topics.filter(topic => !isEmptyFeatureChat(topic)), ...groupChats]
      .sort((one, other) => getLastActivity(one, times) - getLastActivity(other, times))
      .reverse()
  },
  reuseEqualResult,
)

const selectJoinedTopics = createSelector(
  [selectAllTopics, AllThreadJoinStatesSelector],
  (topics, joined) => topics.filter(topic => joined[getId(topic)]),
  reuseEqualResult,
)
const selectNotJoinedTopics = createSelector(
  [selectAllTopics, AllThreadJoinStatesSelector],
  (topics, joined) => topics.filter(topic => !joined[getId(topic)]),
  reuseEqualResult,
)

/**
 * Topics that aren't active. Leaves out chats of events and benefits, which are only listed while
 * active.
 */
const withoutActive = (topics: ThreadRecord[], active: ThreadRecord[]) => {
  const shown = new Set(active)
  return topics.filter(topic => !shown.has(topic) && !isFeatureThread(topic))
}

const threadIsInactive = (
  thread: ThreadRecord,
  times: Times,
  {now, unreadCount}: {now: number; unreadCount: number},
) => unreadCount === 0 && !isActiveInLastMonth(getLastActivity(thread, times), now)

export const JoinedActiveThreadsSelector = createSelector(
  [
    selectJoinedTopics,
    AllThreadLastActivityTimestampsSelector,
    selectThreadNumUnreadMessages,
    selectHour,
  ],
  (topics, times, unreadCounts, now) => {
    let count = 0
    return topics.filter(topic => {
      const threadId = getId(topic)
      const unreadCount = unreadCounts[threadId] ?? 0
      if (
        isFeatureThread(topic) &&
        !isActiveFeatureThread(topic, times[threadId] ?? 0, {now, unreadCount})
      ) {
        return false
      }
      count += 1
      return count <= minActiveTopics || !threadIsInactive(topic, times, {now, unreadCount})
    })
  },
  reuseEqualResult,
)

export const JoinedInactiveThreadsSelector = createSelector(
  [selectJoinedTopics, JoinedActiveThreadsSelector],
  withoutActive,
  reuseEqualResult,
)

export const selectActiveNotJoinedTopics = createSelector(
  [selectNotJoinedTopics, AllThreadLastActivityTimestampsSelector, selectHour],
  (topics, times, now) =>
    topics.filter(topic => {
      const time = times[getId(topic)] || (topic.creationTimestamp ?? 0)
      return isFeatureThread(topic)
        ? isActiveFeatureThread(topic, time, {now, unreadCount: 0})
        : isActiveInLastMonth(time, now)
    }),
  reuseEqualResult,
)

export const selectInactiveNotJoinedTopics = createSelector(
  [selectNotJoinedTopics, selectActiveNotJoinedTopics],
  withoutActive,
  reuseEqualResult,
)

/** Sorted by last activity, with pinned chats first. */
export const SortedSupportChatsSelector = createSelector(
  [AllSupportChatsSelector, AllThreadLastActivityTimestampsSelector, selectPinnedSupportChats],
  (chats, times, pinned) => {
    const isPinned = (chat: ThreadRecord) => pinned[getId(chat)] ?? false
    return chats.toSorted(
      (one, other) =>
        Number(isPinned(other)) - Number(isPinned(one)) ||
        (times[getId(other)] ?? 0) - (times[getId(one)] ?? 0),
    )
  },
  reuseEqualResult,
)
