import type {
  MessageMentions,
  MessageRecord,
  PollRecord,
  ThreadMember,
  ThreadRecord,
  ThreadUpdate,
} from '../chatRecords'

type PerThread<Value> = Record<string, Value>
type IdSet = Record<string, true>

/** Plain objects all through: they are stored as they are, and a change writes what it touches. */
export type ThreadsState = {
  /** The conversation that is open, or ''. */
  CURRENT_THREAD_ID: string
  /** What has been deleted, whether or not it was held: scrolling back must not bring it again. */
  deletedMessageIds: PerThread<IdSet>
  directChatLookupLoaded: boolean
  /** By group id. An event's chat may stand under several groups. */
  FIELD_COMMUNITY_THREAD_IDS: Record<string, IdSet>
  FIELD_PRIVATE_CHAT_THREAD_ID_TO_USER_ID: PerThread<string>
  /** By the other person's id. */
  FIELD_PRIVATE_CHAT_USER_ID_TO_THREAD_ID: Record<string, string>
  FIELD_THREAD_INFO_LAST_VIEWED_TIMESTAMP: PerThread<number>
  FIELD_THREAD_JOIN_STATE: PerThread<boolean>
  FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: PerThread<number>
  FIELD_THREAD_LAST_USER_MESSAGE_TIMESTAMPS: PerThread<number>
  FIELD_THREAD_MEMBERS: PerThread<Record<string, ThreadMember>>
  FIELD_THREAD_MESSAGES: PerThread<Record<string, MessageRecord>>
  FIELD_THREAD_POLLS: PerThread<Record<string, PollRecord>>
  /** The conversations beneath the open one, the newest last. */
  FIELD_THREAD_ID_STACK: string[]
  FIELD_THREAD_UPDATES: PerThread<Record<string, ThreadUpdate>>
  FIELD_THREADS: PerThread<ThreadRecord>
  joinedAtTimestamps: PerThread<number>
  LAST_READ_TIMESTAMPS: PerThread<number>
  /** Left in this run: what is still on its way brings none of them back. */
  leftThreadIds: IdSet
  loadingMoreMessages: boolean
  minCodeVersions: PerThread<number>
  /** Of the open conversation's last page; -1 while there is none. */
  numMessagesLoadedLast: number
  pinnedSupportChats: IdSet
  /** Where the next load of a chat's deletions begins. */
  privateThreadMostRecentDeletionTimestamp: PerThread<number>
  /** Who is named in the draft. */
  threadDraftMentions: PerThread<MessageMentions>
  threadLoadedMessagesLatestTimestamp: PerThread<number>
  threadMemberCounts: PerThread<number>
  threadMessageDrafts: PerThread<string>
  threadMessagesLoaded: PerThread<boolean>
  /** Up to three authors of the newest messages, the newest first. */
  threadMostRecentContributorUserIds: PerThread<string[]>
  threadUnreadMessages: PerThread<number>
  unreadDirectChats: number
  unreadGroupChats: number
  unreadSupportChats: number
}

export const initialThreadsState: ThreadsState = {
  CURRENT_THREAD_ID: '',
  deletedMessageIds: {},
  directChatLookupLoaded: false,
  FIELD_COMMUNITY_THREAD_IDS: {},
  FIELD_PRIVATE_CHAT_THREAD_ID_TO_USER_ID: {},
  FIELD_PRIVATE_CHAT_USER_ID_TO_THREAD_ID: {},
  FIELD_THREAD_ID_STACK: [],
  FIELD_THREAD_INFO_LAST_VIEWED_TIMESTAMP: {},
  FIELD_THREAD_JOIN_STATE: {},
  FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: {},
  FIELD_THREAD_LAST_USER_MESSAGE_TIMESTAMPS: {},
  FIELD_THREAD_MEMBERS: {},
  FIELD_THREAD_MESSAGES: {},
  FIELD_THREAD_POLLS: {},
  FIELD_THREAD_UPDATES: {},
  FIELD_THREADS: {},
  joinedAtTimestamps: {},
  LAST_READ_TIMESTAMPS: {},
  leftThreadIds: {},
  loadingMoreMessages: false,
  minCodeVersions: {},
  numMessagesLoadedLast: -1,
  pinnedSupportChats: {},
  privateThreadMostRecentDeletionTimestamp: {},
  threadDraftMentions: {},
  threadLoadedMessagesLatestTimestamp: {},
  threadMemberCounts: {},
  threadMessageDrafts: {},
  threadMessagesLoaded: {},
  threadMostRecentContributorUserIds: {},
  threadUnreadMessages: {},
  unreadDirectChats: 0,
  unreadGroupChats: 0,
  unreadSupportChats: 0,
}
