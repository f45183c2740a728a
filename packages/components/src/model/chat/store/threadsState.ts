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

/** Contains only plain objects, because it is persisted as JSON. */
export type ThreadsState = {
  /** The id of the open conversation, or ''. */
  CURRENT_THREAD_ID: string
  /** Ids of deleted messages, including those that aren't loaded yet. */
  deletedMessageIds: PerThread<IdSet>
  directChatLookupLoaded: boolean
  /** Thread ids by group id. An event's chat may belong to several groups. */
  FIELD_COMMUNITY_THREAD_IDS: Record<string, IdSet>
  FIELD_PRIVATE_CHAT_THREAD_ID_TO_USER_ID: PerThread<string>
  /** Thread ids by the other user's id. */
  FIELD_PRIVATE_CHAT_USER_ID_TO_THREAD_ID: Record<string, string>
  FIELD_THREAD_INFO_LAST_VIEWED_TIMESTAMP: PerThread<number>
  FIELD_THREAD_JOIN_STATE: PerThread<boolean>
  FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: PerThread<number>
  FIELD_THREAD_LAST_USER_MESSAGE_TIMESTAMPS: PerThread<number>
  FIELD_THREAD_MEMBERS: PerThread<Record<string, ThreadMember>>
  FIELD_THREAD_MESSAGES: PerThread<Record<string, MessageRecord>>
  FIELD_THREAD_POLLS: PerThread<Record<string, PollRecord>>
  /** Conversations behind the open one; the last is the topmost. */
  FIELD_THREAD_ID_STACK: string[]
  FIELD_THREAD_UPDATES: PerThread<Record<string, ThreadUpdate>>
  FIELD_THREADS: PerThread<ThreadRecord>
  joinedAtTimestamps: PerThread<number>
  LAST_READ_TIMESTAMPS: PerThread<number>
  /** Conversations that the user has left since app start. Late updates must not add them again. */
  leftThreadIds: IdSet
  loadingMoreMessages: boolean
  minCodeVersions: PerThread<number>
  /** Number of messages in the open conversation's last page; -1 before it is loaded. */
  numMessagesLoadedLast: number
  pinnedSupportChats: IdSet
  /** The time of the last loaded deletion, from which the next load continues. */
  privateThreadMostRecentDeletionTimestamp: PerThread<number>
  /** Users mentioned in the draft. */
  threadDraftMentions: PerThread<MessageMentions>
  threadLoadedMessagesLatestTimestamp: PerThread<number>
  threadMemberCounts: PerThread<number>
  threadMessageDrafts: PerThread<string>
  threadMessagesLoaded: PerThread<boolean>
  /** Ids of up to three most recent authors, newest first. */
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
