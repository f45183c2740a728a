import {createSelector} from '@reduxjs/toolkit'
import {shallowEqual} from 'react-redux'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {HOUR} from '@/model/time/durations'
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

/** These are shown among the active ones, however silent they are. */
const alwaysActive = 4

type Times = Record<string, number>
type Communities = Pick<CommunitiesRootState, 'communities'>

const idOf = ({threadId = ''}: ThreadRecord) => threadId
const isFeatureThread = ({threadType}: ThreadRecord) => ThreadTypeUtils.IsFeatureBased(threadType)

/** The chat of an event or a benefit counts for two days after its last message. */
const isActiveFeatureThread = (thread: ThreadRecord, time: number, unreadCount: number) =>
  isFeatureThread(thread) && (unreadCount > 0 || Math.trunc((Date.now() - time) / HOUR) < 48)

const lastActivityOf = (thread: ThreadRecord, times: Times) =>
  Math.max(thread.creationTimestamp ?? 0, times[idOf(thread)] ?? 0)

// A list whose members stayed is the same list: whoever draws it has nothing to do.
const unlessSame = {memoizeOptions: {resultEqualityCheck: shallowEqual}}

// The person's own chats, of which there may be thousands, are not looked through for a group's.
const selectThreadsOfGroup = createSelector(
  [
    AllThreadsSelector,
    AllCommunityThreadIdsSelector,
    (state: Communities) => selectActiveCommunityId(state),
  ],
  (threads, communityThreadIds, activeId) =>
    Object.keys(communityThreadIds[activeId] ?? {}).flatMap(threadId => threads[threadId] ?? []),
  unlessSame,
)

const selectGroupChats = createSelector(
  [selectThreadsOfGroup, (state: Communities) => selectActiveCommunityId(state)],
  (threads, activeId) =>
    threads.filter(
      ({communityId, threadType}) =>
        threadType === THREAD_TYPE_COMMUNITY_V2 && communityId === activeId,
    ),
  unlessSame,
)

const selectTopicsAndFeatureChats = createSelector(
  selectThreadsOfGroup,
  threads =>
    threads.filter(
      thread => thread.threadType === THREAD_TYPE_COMMUNITY || isFeatureThread(thread),
    ),
  unlessSame,
)

const selectAllTopics = createSelector(
  [selectTopicsAndFeatureChats, selectGroupChats, AllThreadLastActivityTimestampsSelector],
  (topics, groupChats, times) => {
    const isEmptyFeatureChat = (thread: ThreadRecord) =>
      isFeatureThread(thread) && !times[idOf(thread)]
    return [...topics.filter(topic => !isEmptyFeatureChat(topic)), ...groupChats]
      .sort((one, other) => lastActivityOf(one, times) - lastActivityOf(other, times))
      .reverse()
  },
  unlessSame,
)

const selectJoinedTopics = createSelector(
  [selectAllTopics, AllThreadJoinStatesSelector],
  (topics, joined) => topics.filter(topic => joined[idOf(topic)]),
  unlessSame,
)
const selectNotJoinedTopics = createSelector(
  [selectAllTopics, AllThreadJoinStatesSelector],
  (topics, joined) => topics.filter(topic => !joined[idOf(topic)]),
  unlessSame,
)

/** The rest; the chats of events and benefits are shown while they are active, and then nowhere. */
const withoutActive = (topics: ThreadRecord[], active: ThreadRecord[]) => {
  const shown = new Set(active)
  return topics.filter(topic => !shown.has(topic) && !isFeatureThread(topic))
}

const threadIsInactive = (thread: ThreadRecord, times: Times, unreadCount: number) =>
  unreadCount === 0 && !isActiveInLastMonth(lastActivityOf(thread, times))

export const JoinedActiveThreadsSelector = createSelector(
  [selectJoinedTopics, AllThreadLastActivityTimestampsSelector, selectThreadNumUnreadMessages],
  (topics, times, unreadCounts) => {
    let count = 0
    return topics.filter(topic => {
      const threadId = idOf(topic)
      const unreadCount = unreadCounts[threadId] ?? 0
      if (
        isFeatureThread(topic) &&
        !isActiveFeatureThread(topic, times[threadId] ?? 0, unreadCount)
      ) {
        return false
      }
      count += 1
      return count <= alwaysActive || !threadIsInactive(topic, times, unreadCount)
    })
  },
  unlessSame,
)

export const JoinedInactiveThreadsSelector = createSelector(
  [selectJoinedTopics, JoinedActiveThreadsSelector],
  withoutActive,
  unlessSame,
)

export const selectActiveNotJoinedTopics = createSelector(
  [selectNotJoinedTopics, AllThreadLastActivityTimestampsSelector],
  (topics, times) =>
    topics.filter(topic => {
      const time = times[idOf(topic)] || (topic.creationTimestamp ?? 0)
      return isFeatureThread(topic)
        ? isActiveFeatureThread(topic, time, 0)
        : isActiveInLastMonth(time)
    }),
  unlessSame,
)

export const selectInactiveNotJoinedTopics = createSelector(
  [selectNotJoinedTopics, selectActiveNotJoinedTopics],
  withoutActive,
  unlessSame,
)

/** Pinned ones first, each part by its last activity. */
export const SortedSupportChatsSelector = createSelector(
  [AllSupportChatsSelector, AllThreadLastActivityTimestampsSelector, selectPinnedSupportChats],
  (chats, times, pinned) => {
    const isPinned = (chat: ThreadRecord) => pinned[idOf(chat)] ?? false
    return chats.toSorted(
      (one, other) =>
        Number(isPinned(other)) - Number(isPinned(one)) ||
        (times[idOf(other)] ?? 0) - (times[idOf(one)] ?? 0),
    )
  },
  unlessSame,
)
