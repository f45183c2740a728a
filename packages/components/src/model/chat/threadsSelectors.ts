import {createSelector} from '@reduxjs/toolkit'
import {shallowEqual} from 'react-redux'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityMetadata,
} from '@/model/groups/communitiesSelectors'
import {emptyRecord} from '@/model/store/emptyRecord'
import type {ThreadRecord} from './chatRecords'
import type {ThreadsState} from './store/threadsState'
import {THREAD_TYPE_SUPPORT} from './threadTypes'

/** State that an earlier app version stored may lack any field. */
export type ThreadsRootState = {threads: Partial<ThreadsState>}
type Communities = Pick<CommunitiesRootState, 'communities'>

const noThread: ThreadRecord = emptyRecord

const selectField =
  <Name extends keyof ThreadsState>(name: Name, fallback: ThreadsState[Name]) =>
  ({threads}: ThreadsRootState): ThreadsState[Name] =>
    threads[name] ?? fallback

// By thread id.
export const AllThreadsSelector = selectField('FIELD_THREADS', emptyRecord)
export const AllThreadJoinStatesSelector = selectField('FIELD_THREAD_JOIN_STATE', emptyRecord)
export const AllThreadLastActivityTimestampsSelector = selectField(
  'FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS',
  emptyRecord,
)
export const AllThreadLastUserMessageTimestampsSelector = selectField(
  'FIELD_THREAD_LAST_USER_MESSAGE_TIMESTAMPS',
  emptyRecord,
)
export const AllThreadLastReadTimestampsSelector = selectField('LAST_READ_TIMESTAMPS', emptyRecord)
export const AllThreadMembersSelector = selectField('FIELD_THREAD_MEMBERS', emptyRecord)
export const AllThreadMessagesSelector = selectField('FIELD_THREAD_MESSAGES', emptyRecord)
export const AllThreadPollsSelector = selectField('FIELD_THREAD_POLLS', emptyRecord)
export const AllThreadUpdatesSelector = selectField('FIELD_THREAD_UPDATES', emptyRecord)
export const AllDirectChatIdToUserIdsSelector = selectField(
  'FIELD_PRIVATE_CHAT_THREAD_ID_TO_USER_ID',
  emptyRecord,
)
export const selectThreadNumUnreadMessages = selectField('threadUnreadMessages', emptyRecord)
export const selectThreadMinCodeVersions = selectField('minCodeVersions', emptyRecord)
export const selectThreadDraftMentions = selectField('threadDraftMentions', emptyRecord)
export const selectThreadMessageDrafts = selectField('threadMessageDrafts', emptyRecord)
export const selectRecentThreadContributorUserIds = selectField(
  'threadMostRecentContributorUserIds',
  emptyRecord,
)
export const threadInfoLastViewedTimestampSelector = selectField(
  'FIELD_THREAD_INFO_LAST_VIEWED_TIMESTAMP',
  emptyRecord,
)
export const selectThreadJoinedAtTimestamps = selectField('joinedAtTimestamps', emptyRecord)
export const selectThreadMessagesLoaded = selectField('threadMessagesLoaded', emptyRecord)
export const selectThreadLoadedMessagesLatestTimestamp = selectField(
  'threadLoadedMessagesLatestTimestamp',
  emptyRecord,
)
export const selectPinnedSupportChats = selectField('pinnedSupportChats', emptyRecord)

/** By group id. */
export const AllCommunityThreadIdsSelector = selectField('FIELD_COMMUNITY_THREAD_IDS', emptyRecord)
/** By the other user's id. */
export const AllUserIdToDirectChatIdsSelector = selectField(
  'FIELD_PRIVATE_CHAT_USER_ID_TO_THREAD_ID',
  emptyRecord,
)

export const selectDirectChatLookupLoaded = selectField('directChatLookupLoaded', false)
export const ActiveThreadIdSelector = selectField('CURRENT_THREAD_ID', '')
export const selectThreadIsLoadingMoreMessages = selectField('loadingMoreMessages', false)
export const selectThreadNumMessagesLoadedLast = selectField('numMessagesLoadedLast', -1)

export const MostRecentPrivateChatScopedDeletionTimestamp = (
  {threads}: ThreadsRootState,
  threadId: string,
) => threads.privateThreadMostRecentDeletionTimestamp?.[threadId] ?? 0

/** Number of private chats with unread messages. */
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

// Keeps the same array while its items are the same, to avoid rerenders.
export const AllSupportChatsSelector = createSelector(
  AllThreadsSelector,
  threads => Object.values(threads).filter(({threadType}) => threadType === THREAD_TYPE_SUPPORT),
  {memoizeOptions: {resultEqualityCheck: shallowEqual}},
)
