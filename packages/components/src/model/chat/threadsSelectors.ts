import {createSelector} from '@reduxjs/toolkit'
import {shallowEqual} from 'react-redux'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityMetadata,
} from '@/model/groups/communitiesSelectors'
import {nothing} from '@/model/store/nothing'
import type {ThreadRecord} from './chatRecords'
import type {ThreadsState} from './store/threadsState'
import {THREAD_TYPE_SUPPORT} from './threadTypes'

/** A stored state of an earlier version may lack any field. */
export type ThreadsRootState = {threads: Partial<ThreadsState>}
type Communities = Pick<CommunitiesRootState, 'communities'>

const noThread: ThreadRecord = nothing

const field =
  <Name extends keyof ThreadsState>(name: Name, whenMissing: ThreadsState[Name]) =>
  ({threads}: ThreadsRootState): ThreadsState[Name] =>
    threads[name] ?? whenMissing

// By thread id.
export const AllThreadsSelector = field('FIELD_THREADS', nothing)
export const AllThreadJoinStatesSelector = field('FIELD_THREAD_JOIN_STATE', nothing)
export const AllThreadLastActivityTimestampsSelector = field(
  'FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS',
  nothing,
)
export const AllThreadLastUserMessageTimestampsSelector = field(
  'FIELD_THREAD_LAST_USER_MESSAGE_TIMESTAMPS',
  nothing,
)
export const AllThreadLastReadTimestampsSelector = field('LAST_READ_TIMESTAMPS', nothing)
export const AllThreadMembersSelector = field('FIELD_THREAD_MEMBERS', nothing)
export const AllThreadMessagesSelector = field('FIELD_THREAD_MESSAGES', nothing)
export const AllThreadPollsSelector = field('FIELD_THREAD_POLLS', nothing)
export const AllThreadUpdatesSelector = field('FIELD_THREAD_UPDATES', nothing)
export const AllDirectChatIdToUserIdsSelector = field(
  'FIELD_PRIVATE_CHAT_THREAD_ID_TO_USER_ID',
  nothing,
)
export const selectThreadNumUnreadMessages = field('threadUnreadMessages', nothing)
export const selectThreadMinCodeVersions = field('minCodeVersions', nothing)
export const selectThreadDraftMentions = field('threadDraftMentions', nothing)
export const selectThreadMessageDrafts = field('threadMessageDrafts', nothing)
export const selectRecentThreadContributorUserIds = field(
  'threadMostRecentContributorUserIds',
  nothing,
)
export const threadInfoLastViewedTimestampSelector = field(
  'FIELD_THREAD_INFO_LAST_VIEWED_TIMESTAMP',
  nothing,
)
export const selectThreadJoinedAtTimestamps = field('joinedAtTimestamps', nothing)
export const selectThreadMessagesLoaded = field('threadMessagesLoaded', nothing)
export const selectThreadLoadedMessagesLatestTimestamp = field(
  'threadLoadedMessagesLatestTimestamp',
  nothing,
)
export const selectPinnedSupportChats = field('pinnedSupportChats', nothing)

/** By group id. */
export const AllCommunityThreadIdsSelector = field('FIELD_COMMUNITY_THREAD_IDS', nothing)
/** By the other person's id. */
export const AllUserIdToDirectChatIdsSelector = field(
  'FIELD_PRIVATE_CHAT_USER_ID_TO_THREAD_ID',
  nothing,
)

export const selectDirectChatLookupLoaded = field('directChatLookupLoaded', false)
export const ActiveThreadIdSelector = field('CURRENT_THREAD_ID', '')
export const selectThreadIsLoadingMoreMessages = field('loadingMoreMessages', false)
export const selectThreadNumMessagesLoadedLast = field('numMessagesLoadedLast', -1)

export const MostRecentPrivateChatScopedDeletionTimestamp = (
  {threads}: ThreadsRootState,
  threadId: string,
) => threads.privateThreadMostRecentDeletionTimestamp?.[threadId] ?? 0

/** How many private chats hold something unread. */
export const selectUnreadPrivateChats = ({threads}: ThreadsRootState) =>
  (threads.unreadDirectChats ?? 0) +
  (threads.unreadGroupChats ?? 0) +
  (threads.unreadSupportChats ?? 0)

export const ActiveThreadSelector = createSelector(
  [AllThreadsSelector, ActiveThreadIdSelector],
  (threads, threadId): ThreadRecord | null => threads[threadId] ?? null,
)

export const ActiveCommunityAnnouncementThreadSelector = createSelector(
  [
    AllThreadsSelector,
    (state: Communities) => selectActiveCommunityId(state),
    (state: Communities) => selectCommunityMetadata(state),
  ],
  (threads, communityId, communities): ThreadRecord =>
    threads[communities[communityId]?.announcementThreadId ?? ''] ?? noThread,
)

// A list whose members stayed is the same list: whoever draws it has nothing to do.
export const AllSupportChatsSelector = createSelector(
  AllThreadsSelector,
  threads => Object.values(threads).filter(({threadType}) => threadType === THREAD_TYPE_SUPPORT),
  {memoizeOptions: {resultEqualityCheck: shallowEqual}},
)
