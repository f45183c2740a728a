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

/** These are shown among the active ones, however silent they are. */
const alwaysActive = 4

type Times = Record<string, number>
type Communities = Pick<CommunitiesRootState, 'communities'>

const idOf = ({threadId = ''}: ThreadRecord) => threadId
const isFeatureThread = ({threadType}: ThreadRecord) => ThreadTypeUtils.IsFeatureBased(threadType)

/** The chat of an event or a benefit counts for two days after its last message. */
const isActiveFeatureThread = (
  thread: ThreadRecord,
  time: number,
  {now, unreadCount}: {now: number; unreadCount: number},
) => isFeatureThread(thread) && (unreadCount > 0 || now - time < 2 * DAY)

/** Lists that leave out what is old are sorted anew each hour: a kept one would hold it for ever. */
const selectHour = () => Math.floor(Date.now() / HOUR) * HOUR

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

const threadIsInactive = (
  thread: ThreadRecord,
  times: Times,
  {now, unreadCount}: {now: number; unreadCount: number},
) => unreadCount === 0 && !isActiveInLastMonth(lastActivityOf(thread, times), now)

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
      const threadId = idOf(topic)
      const unreadCount = unreadCounts[threadId] ?? 0
      if (
        isFeatureThread(topic) &&
        !isActiveFeatureThread(topic, times[threadId] ?? 0, {now, unreadCount})
      ) {
        return false
      }
      count += 1
      return count <= alwaysActive || !threadIsInactive(topic, times, {now, unreadCount})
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
  [selectNotJoinedTopics, AllThreadLastActivityTimestampsSelector, selectHour],
  (topics, times, now) =>
    topics.filter(topic => {
      const time = times[idOf(topic)] || (topic.creationTimestamp ?? 0)
      return isFeatureThread(topic)
        ? isActiveFeatureThread(topic, time, {now, unreadCount: 0})
        : isActiveInLastMonth(time, now)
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
