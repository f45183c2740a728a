/*
 * Changes what is stored per conversation: its fields, activity and last-read times, unread count,
 * join state and group membership. The functions write straight into the state they are given, so
 * they rely on a mutable draft such as the one Redux Toolkit passes to a reducer. A loaded chat
 * state goes through applyChatState, which filters it, merges its fields with updateThread and
 * then settles times and count in an order that matters. Removal ends in removeThread, which
 * clears the thread from the groups and the per-thread maps.
 */
import {isEqual} from 'es-toolkit/predicate/isEqual'
import type {ThreadRecord, UserChatState} from '../chatRecords'
import {ChatSubType, ThreadTypeUtils} from '../threadTypes'
import type {ThreadsState} from './threadsState'

/** The last reported time replaces the current one, even if it is earlier. */
const setTime = (times: Record<string, number>, threadId: string, time: number) => {
  // Zero stands for a time that wasn't reported, so it leaves the known one in place.
  if (threadId && time > 0 && times[threadId] !== time) times[threadId] = time
}

export const setActivityTimes = (
  state: ThreadsState,
  threadId: string,
  {lastActivityTimestamp = 0, lastUserMessageTimestamp = 0},
) => {
  setTime(state.FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS, threadId, lastActivityTimestamp)
  setTime(state.FIELD_THREAD_LAST_USER_MESSAGE_TIMESTAMPS, threadId, lastUserMessageTimestamp)
}

export const setUnreadCount = (state: ThreadsState, threadId: string, count: number) => {
  // A missing entry counts as 0, so clearing a thread without a count adds no entry.
  if ((state.threadUnreadMessages[threadId] ?? 0) !== count) {
    state.threadUnreadMessages[threadId] = count
  }
}

/** Never moves the last-read time back. */
export const advanceLastRead = (state: ThreadsState, threadId: string, time: number) => {
  if (time <= (state.LAST_READ_TIMESTAMPS[threadId] ?? 0)) return
  state.LAST_READ_TIMESTAMPS[threadId] = time
  // Newer messages may still be unread, so the count is cleared only once the time reaches the
  // last user message: with that message at 8, reading up to 6 keeps the count.
  if (time >= (state.FIELD_THREAD_LAST_USER_MESSAGE_TIMESTAMPS[threadId] ?? 0)) {
    setUnreadCount(state, threadId, 0)
  }
}

export const countUnread = (state: ThreadsState, threadId: string, times: readonly number[]) => {
  const lastRead = state.LAST_READ_TIMESTAMPS[threadId] ?? 0
  const unreadCount = state.threadUnreadMessages[threadId] ?? 0
  // A message at exactly the last-read time is read: if that time is 5, the times 5 and 6 add 1.
  // Messages counted before aren't recognised here, so the caller must leave them out.
  state.threadUnreadMessages[threadId] = unreadCount + times.filter(time => time > lastRead).length
}

/**
 * Recalculates the unread count of a topic after messages were deleted, or read on another device.
 */
export const recountUnread = (state: ThreadsState, threadId: string) => {
  const count = state.threadUnreadMessages[threadId] ?? 0
  if (count === 0) return
  const lastRead = state.LAST_READ_TIMESTAMPS[threadId] ?? 0
  const newer = Object.values(state.FIELD_THREAD_MESSAGES[threadId] ?? {}).filter(
    ({createdAt = 0, deleted}) => !deleted && createdAt > lastRead,
  )
  // The stored messages may include some that were never counted, so a recount can lower the count
  // but not raise it: 3 with two newer messages becomes 2.
  setUnreadCount(state, threadId, Math.min(count, newer.length))
}

export const updateThread = (
  state: ThreadsState,
  threadId: string,
  communityId: string,
  changes: ThreadRecord,
) => {
  if (!threadId || state.leftThreadIds[threadId]) return
  const existing = state.FIELD_THREADS[threadId]
  // A key in the changes wins even if its value is undefined. Events get an empty communityId
  // because several groups can share them; other threads keep their known group if none is passed.
  const next: ThreadRecord = {
    ...existing,
    ...changes,
    communityId: ThreadTypeUtils.IsEvent(changes.threadType)
      ? ''
      : communityId || (existing?.communityId ?? ''),
    threadId,
  }
  // Storing an equal copy would give the thread, and so the whole state, a new reference for
  // nothing.
  if (!isEqual(existing, next)) state.FIELD_THREADS[threadId] = next
  if (!communityId) return
  const ids = (state.FIELD_COMMUNITY_THREAD_IDS[communityId] ??= {})
  ids[threadId] = true
}

/** Threads that belong to no other group. Several groups can share an event's chat. */
export const getThreadsOnlyIn = (
  communityId: string,
  communityThreadIds: ThreadsState['FIELD_COMMUNITY_THREAD_IDS'],
) => {
  const {[communityId]: own = {}, ...others} = communityThreadIds
  return Object.keys(own).filter(id => !Object.values(others).some(ids => ids[id]))
}

/**
 * leftThreadIds and joinedAtTimestamps are left out on purpose of the check in applyChatState:
 * they must outlive the thread, or a reloaded chat state would bring back a chat that the user has
 * left.
 */
const perThreadFields = [
  'deletedMessageIds',
  'FIELD_PRIVATE_CHAT_THREAD_ID_TO_USER_ID',
  'FIELD_THREAD_INFO_LAST_VIEWED_TIMESTAMP',
  'FIELD_THREAD_JOIN_STATE',
  'FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS',
  'FIELD_THREAD_LAST_USER_MESSAGE_TIMESTAMPS',
  'FIELD_THREAD_MEMBERS',
  'FIELD_THREAD_MESSAGES',
  'FIELD_THREAD_POLLS',
  'FIELD_THREAD_UPDATES',
  'FIELD_THREADS',
  'LAST_READ_TIMESTAMPS',
  'privateThreadMostRecentDeletionTimestamp',
  'threadDraftMentions',
  'threadLoadedMessagesLatestTimestamp',
  'threadMemberCounts',
  'threadMessageDrafts',
  'threadMostRecentContributorUserIds',
  'threadUnreadMessages',
] as const satisfies (keyof ThreadsState)[]

export const removeThread = (state: ThreadsState, threadId: string) => {
  for (const ids of Object.values(state.FIELD_COMMUNITY_THREAD_IDS)) delete ids[threadId]
  for (const field of perThreadFields) delete state[field][threadId]
}

export const removeGroupThreads = (state: ThreadsState, communityId: string) => {
  // Must run before the group's entry is deleted, since the ids are read from that entry.
  const threadIds = getThreadsOnlyIn(communityId, state.FIELD_COMMUNITY_THREAD_IDS)
  delete state.FIELD_COMMUNITY_THREAD_IDS[communityId]
  for (const threadId of threadIds) removeThread(state, threadId)
}

const shownSubTypes: readonly string[] = [
  ChatSubType.CONTACT,
  ChatSubType.INVITE_ACCEPTED,
  ChatSubType.PRIVATE,
]

const toThreadFields = (chatState: UserChatState): ThreadRecord => {
  const {chatDescription, chatImageUrl, chatName, chatSubType, chatType, source} = chatState
  const fields: ThreadRecord = {
    heroImageUrl: chatImageUrl,
    name: chatName,
    notes: chatDescription,
    source,
    threadSubType: chatSubType && shownSubTypes.includes(chatSubType) ? chatSubType : undefined,
    threadType: chatType,
  }
  // updateThread would let an undefined value overwrite a known one, so fields that weren't
  // reported, and subtypes that aren't shown, are dropped here.
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined))
}

/** Private chats without a name aren't ready to be shown yet. */
export const isListed = ({chatName, chatType}: UserChatState) =>
  Boolean(chatName) || !ThreadTypeUtils.IsPrivate(chatType)

export const applyChatState = (state: ThreadsState, threadId: string, chatState: UserChatState) => {
  if (!isListed(chatState)) return
  const {
    chatName,
    chatType,
    communityId = '',
    joined = true,
    joinedAt,
    lastActivityTimestamp = 0,
    lastReadTimestamp = 0,
    minCodeVersion,
    unreadCount = 0,
  } = chatState
  if (minCodeVersion) state.minCodeVersions[threadId] = minCodeVersion
  if (joinedAt) {
    // The user was added to the chat again, or got a new message.
    if (joinedAt > (state.joinedAtTimestamps[threadId] ?? 0)) delete state.leftThreadIds[threadId]
    state.joinedAtTimestamps[threadId] = joinedAt
  }
  // This also clears the count of the open chat, which the assignment further down skips.
  if (lastReadTimestamp >= lastActivityTimestamp) setUnreadCount(state, threadId, 0)
  updateThread(state, threadId, communityId, toThreadFields(chatState))
  setActivityTimes(state, threadId, chatState)
  if (threadId !== state.CURRENT_THREAD_ID) setUnreadCount(state, threadId, unreadCount)
  // Comes after the times and the count, because it compares with the last user message stored
  // above and may clear the count just set.
  advanceLastRead(state, threadId, lastReadTimestamp)
  // joined defaults to true, so a state with neither name nor type must not touch the join state.
  if ((chatName || chatType) && state.FIELD_THREAD_JOIN_STATE[threadId] !== joined) {
    state.FIELD_THREAD_JOIN_STATE[threadId] = joined
  }
}
