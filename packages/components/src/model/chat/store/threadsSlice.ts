/*
 * Holds the chat state of the app and maps each action to changes of it. Most cases unpack the
 * payload and hand it to the helpers for messages and threads, which write into the Immer draft;
 * if nothing is written, the reducer returns the same state object. Loaded chat states, topic
 * states and group records all meet in the same per-thread maps, so the order of calls inside a
 * case often decides the unread count. Opening, going back and restarting share openThread, while
 * reset and sign-out return to the initial state.
 */
import {createReducer, isAnyOf, original} from '@reduxjs/toolkit'
import {isEqual} from 'es-toolkit/predicate/isEqual'
import {SigningOutAction} from '@/model/auth/authActions'
import {CommunityEventsLoaded, EventRemoved, EventUpdated} from '@/model/events/eventsActions'
import type {CommunityDeletionRecord} from '@/model/groups/communityRecords'
import {
  CommunityScopedDeletionsLoaded,
  CommunityUpdated,
  UserLeftCommunity,
} from '@/model/groups/groupsActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {t} from '@/translations/translate'
import type {PerUserThreadState, SharedThreadState, ThreadUpdate} from '../chatRecords'
import {
  ACTION_ADD_MESSAGE_UNSORTED,
  ACTION_ADD_THREAD_UPDATE,
  ACTION_BULK_ADD_MESSAGES,
  ACTION_BULK_ADD_THREAD_UPDATE,
  ACTION_BULK_THREAD_STATE_PER_USER_UPDATED,
  ACTION_BULK_THREAD_STATE_SHARED_UPDATED,
  ACTION_COMPACT_THREAD,
  ACTION_DELETE_MESSAGE,
  ACTION_LEAVE_THREAD,
  ACTION_PIN_SUPPORT_CHAT,
  ACTION_POP_THREAD,
  ACTION_PUSH_THREAD,
  ACTION_REMOVE_MEDIA_FROM_MESSAGE,
  ACTION_REMOVE_THREAD,
  ACTION_SET_CURRENT_THREAD,
  ACTION_SET_THREAD_STATE,
  ACTION_START_LOADING_MORE_MESSAGES,
  ACTION_STORE_MESSAGE_DRAFT,
  ACTION_STORE_PRIVATE_CHAT_LOOKUPS,
  ACTION_THREAD_DELETIONS_LOADED,
  ACTION_THREAD_STATE_PER_USER_UPDATED,
  ACTION_THREAD_STATE_SHARED_UPDATED,
  ACTION_UPDATE_THREAD,
  ACTION_UPDATE_THREAD_INFO_LAST_VIEWED_TIMESTAMP,
  ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP,
  ACTION_UPDATE_THREAD_MEMBERS,
  ChatPollLoaded,
  ClearMessage,
  CommunityBenefitsLoaded,
  GroupThreadsRemoved,
  LoadingMoreMessagesFailed,
  ThreadStateLoaded,
  UnreadChatsLoaded,
  UpdatePollVoteCount,
  UserChatStateBatchLoaded,
  UserLeftChat,
} from '../threadsActions'
import {
  THREAD_TYPE_ANNOUNCEMENT,
  THREAD_TYPE_BENEFIT,
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_EVENT_V2,
  THREAD_TYPE_GROUP,
  THREAD_TYPE_SUPPORT,
} from '../threadTypes'
import {
  addMessage,
  addMessagePage,
  compactThread,
  deleteMessage,
  removeMedia,
} from './messageChanges'
import {
  applyChatState,
  countUnread,
  isListed,
  advanceLastRead,
  recountUnread,
  removeGroupThreads,
  removeThread,
  setActivityTimes,
  setUnreadCount,
  updateThread,
} from './threadChanges'
import {initialThreadsState, type ThreadsState} from './threadsState'

const openThread = (state: ThreadsState, threadId: string) => {
  state.CURRENT_THREAD_ID = threadId
  state.loadingMoreMessages = false
  // An empty page stores 0, so -1 can't be mistaken for the result of a load.
  state.numMessagesLoadedLast = -1
  // Opening a chat that the user has left shows it again.
  delete state.leftThreadIds[threadId]
}

const addThreadUpdate = (
  state: ThreadsState,
  threadId: string,
  updateId: string,
  update: ThreadUpdate,
) => {
  const updates = (state.FIELD_THREAD_UPDATES[threadId] ??= {})
  // The first copy of an update stays: loading the same id again changes nothing, even if its
  // content differs.
  updates[updateId] ??= {key: updateId, ...update}
}

/**
 * Applies the user's own state of a topic. Either part may be missing: without currentState the
 * join state stays, and without a last-read time the unread count does.
 */
const applyTopicState = (
  state: ThreadsState,
  threadId: string,
  {currentState, lastReadTimestamp = 0}: PerUserThreadState,
) => {
  if (!threadId) return
  if (currentState) {
    // Any other reported state counts as not joined.
    const isJoined = currentState === 'subscribed'
    if (state.FIELD_THREAD_JOIN_STATE[threadId] !== isJoined) {
      state.FIELD_THREAD_JOIN_STATE[threadId] = isJoined
    }
  }
  // An old or repeated time brings no news, so the recount over the stored messages is skipped.
  if (lastReadTimestamp <= (state.LAST_READ_TIMESTAMPS[threadId] ?? 0)) return
  // Must come before the recount, which reads the time stored here. If it already clears the
  // count, the recount ends at once.
  advanceLastRead(state, threadId, lastReadTimestamp)
  recountUnread(state, threadId)
}

const applySharedTopicState = (
  state: ThreadsState,
  threadId: string,
  threadState: SharedThreadState,
) => setActivityTimes(state, threadId, threadState)

/**
 * Applies one deletion from a group's list. An event's id is also the id of its thread, so both
 * kinds of conversation end in removeThread.
 */
const applyGroupDeletion = (
  state: ThreadsState,
  {eventId, messageId, threadId, type}: CommunityDeletionRecord,
) => {
  // A record without a type is judged by the ids it has: an event id comes first, then a thread id
  // alone means the topic, and a thread id with a message id means the message.
  const isOf = (kind: string) => !type || type === kind
  if (eventId && isOf('EVENT')) removeThread(state, eventId)
  else if (threadId && !messageId && isOf('TOPIC')) removeThread(state, threadId)
  else if (threadId && messageId && isOf('MESSAGE')) {
    deleteMessage(state, threadId, messageId)
    // The deleted message may have been unread. Recounting, rather than subtracting 1, keeps the
    // count right if the same deletion is loaded again.
    recountUnread(state, threadId)
  }
}

/**
 * Maps a thread type to the state field that holds its number of unread chats. Types missing here
 * have no such number.
 */
const unreadCounters = {
  [THREAD_TYPE_DIRECT]: 'unreadDirectChats',
  [THREAD_TYPE_GROUP]: 'unreadGroupChats',
  [THREAD_TYPE_SUPPORT]: 'unreadSupportChats',
} as const

/**
 * Narrows the type as well, so that the caller can use the string as a key of the map.
 */
const isCountedType = (threadType: string): threadType is keyof typeof unreadCounters =>
  threadType in unreadCounters

/**
 * A value returned from a case would be taken as the new state. The helpers called without braces
 * therefore have to return nothing; addMessage returns a boolean, so its case needs a body.
 */
export const ThreadsReducer = createReducer(initialThreadsState, builder =>
  builder
    // Messages
    .addCase(ACTION_ADD_MESSAGE_UNSORTED, (state, {payload}) => {
      const {incrementUnreadCount, isLocal, message, messageId, threadId} = payload
      const isNew = addMessage(state, threadId, messageId, message, isLocal)
      // addMessage returns false for a message that is already stored, so a repeated delivery
      // isn't counted twice. The message counts only if it is later than the last-read time.
      if (isNew && incrementUnreadCount) countUnread(state, threadId, [message.createdAt ?? 0])
    })
    .addCase(ACTION_BULK_ADD_MESSAGES, (state, {payload}) => {
      const {messages, replacesOlder, threadId, unreadMessageTimestamps} = payload
      addMessagePage(state, threadId, messages, replacesOlder)
      // Pages of other conversations don't end the loading state of the open one.
      if (!state.CURRENT_THREAD_ID || state.CURRENT_THREAD_ID === threadId) {
        state.loadingMoreMessages = false
        // Counts the messages in the page, including those that were already stored.
        state.numMessagesLoadedLast = Object.keys(messages).length
      }
      // The times come separately from the messages, so a page of old history can be added without
      // raising the unread count. An empty list adds 0.
      countUnread(state, threadId, unreadMessageTimestamps)
      state.threadMessagesLoaded[threadId] = true
    })
    .addCase(ACTION_COMPACT_THREAD, (state, {payload}) => compactThread(state, payload.threadId))
    .addCase(ACTION_DELETE_MESSAGE, (state, {payload: {messageId, threadId}}) =>
      deleteMessage(state, threadId, messageId),
    )
    .addCase(ClearMessage, (state, {payload: {messageId, threadId}}) => {
      // Unlike a deletion, this leaves no tombstone and doesn't remember the id, so the message
      // can be added again later.
      delete state.FIELD_THREAD_MESSAGES[threadId]?.[messageId]
    })
    .addCase(ACTION_REMOVE_MEDIA_FROM_MESSAGE, (state, {payload}) =>
      removeMedia(state, payload.threadId, payload.messageId, payload.assetId),
    )
    .addCase(ACTION_START_LOADING_MORE_MESSAGES, state => {
      state.loadingMoreMessages = true
      // Forgets the size of the previous page, so that it isn't taken for the result of this load.
      state.numMessagesLoadedLast = -1
    })
    .addCase(LoadingMoreMessagesFailed, state => {
      // The number of loaded messages stays untouched, so a failure doesn't look like an empty
      // page.
      state.loadingMoreMessages = false
    })
    .addCase(ACTION_THREAD_DELETIONS_LOADED, (state, {payload: {deletions, threadId}}) => {
      const newest = state.privateThreadMostRecentDeletionTimestamp
      for (const {messageId, timestamp = 0, type} of Object.values(deletions)) {
        // The deletions may come in any order, so the latest time is kept: 7 followed by 3 stays
        // 7.
        newest[threadId] = Math.max(newest[threadId] ?? 0, timestamp)
        if (type === 'CHAT') removeThread(state, threadId)
        else if (messageId) deleteMessage(state, threadId, messageId)
      }
    })
    // Updates and polls
    .addCase(ACTION_ADD_THREAD_UPDATE, (state, {payload: {threadId, update, updateId}}) =>
      addThreadUpdate(state, threadId, updateId, update),
    )
    .addCase(ACTION_BULK_ADD_THREAD_UPDATE, (state, {payload: {threadId, updates}}) => {
      for (const [updateId, update] of updates) addThreadUpdate(state, threadId, updateId, update)
    })
    .addCase(ChatPollLoaded, (state, {payload: {poll, pollId, threadId}}) => {
      const polls = (state.FIELD_THREAD_POLLS[threadId] ??= {})
      const next = {...poll, id: pollId}
      // A loaded poll replaces the stored one as a whole, including votes that were counted here
      // in the meantime. An equal poll keeps its reference.
      if (!isEqual(polls[pollId], next)) polls[pollId] = next
    })
    .addCase(UpdatePollVoteCount, (state, {payload: {optionId, pollId, threadId, vote}}) => {
      const poll = state.FIELD_THREAD_POLLS[threadId]?.[pollId]
      // A vote for a poll that isn't loaded is dropped; creating an entry here would leave a poll
      // without a question.
      if (!poll) return
      // A poll or option without stored votes starts from nothing, so the missing levels are
      // created first.
      const options = (poll.options ??= {})
      const option = (options[optionId] ??= {})
      option.votes = (option.votes ?? 0) + (vote ? 1 : -1)
    })
    // Adding and removing conversations
    .addCase(ACTION_UPDATE_THREAD, (state, {payload: {communityId, thread, threadId}}) =>
      updateThread(state, threadId, communityId, thread),
    )
    .addCase(CommunityUpdated, (state, {payload: {community, communityId}}) => {
      const {announcementThreadId, communityThreads} = community
      // Without an announcement thread the record is ignored as a whole, topics included.
      if (!announcementThreadId) return
      updateThread(state, announcementThreadId, communityId, {
        name: t('topics:announcements'),
        threadType: THREAD_TYPE_ANNOUNCEMENT,
      })
      for (const [threadId, topic] of Object.entries(communityThreads ?? {})) {
        // updateThread merges into the stored topic, so missing fields would keep their old
        // values. The empty texts come before the topic's own fields, which therefore win, and the
        // type comes last, so the record can't change it.
        updateThread(state, threadId, communityId, {
          // The record is complete: a missing text or picture was removed, or never accepted.
          heroImageUrl: '',
          notes: '',
          ...topic,
          threadType: THREAD_TYPE_COMMUNITY,
        })
      }
    })
    .addCase(CommunityEventsLoaded, (state, {payload: {communityId, events}}) => {
      for (const [threadId, {eventName: name = '', lastMessageAt = 0}] of Object.entries(events)) {
        updateThread(state, threadId, communityId, {name, threadType: THREAD_TYPE_EVENT_V2})
        // The default of 0 is ignored by setActivityTimes, so an event without messages keeps the
        // times already known.
        setActivityTimes(state, threadId, {
          lastActivityTimestamp: lastMessageAt,
          lastUserMessageTimestamp: lastMessageAt,
        })
      }
    })
    .addCase(EventUpdated, (state, {payload: {event, eventId}}) => {
      const {collaborators, communityId, createdAt, name} = event
      const partners = Object.entries(collaborators ?? {})
        .filter(([, {status}]) => status === 'accepted')
        .map(([partnerId]) => partnerId)
      // The repeated calls store the same thread, since events have no single group. What differs
      // is the group under which the id is listed, and the thread stays until the last of those
      // groups is left.
      for (const groupId of [communityId, ...partners]) {
        // An event may lack a group of its own and still be listed under its partners.
        if (!groupId) continue
        updateThread(state, eventId, groupId, {
          creationTimestamp: createdAt,
          name,
          threadType: THREAD_TYPE_EVENT_V2,
        })
      }
    })
    .addCase(CommunityBenefitsLoaded, (state, {payload: {benefits, communityId}}) => {
      for (const {benefitId, lastMessageAt = 0, name = ''} of benefits) {
        updateThread(state, benefitId, communityId, {name, threadType: THREAD_TYPE_BENEFIT})
        setActivityTimes(state, benefitId, {
          lastActivityTimestamp: lastMessageAt,
          lastUserMessageTimestamp: lastMessageAt,
        })
      }
    })
    .addCase(ACTION_REMOVE_THREAD, (state, {payload}) => removeThread(state, payload.threadId))
    .addCase(EventRemoved, (state, {payload}) => removeThread(state, payload.eventId))
    .addCase(ACTION_LEAVE_THREAD, (state, {payload: {threadId}}) => {
      // While this mark is set, updateThread ignores the thread, so data that still arrives for it
      // can't show it again. removeThread doesn't clear the mark.
      state.leftThreadIds[threadId] = true
      removeThread(state, threadId)
    })
    .addCase(UserLeftCommunity, (state, {payload}) =>
      removeGroupThreads(state, payload.communityId),
    )
    .addCase(GroupThreadsRemoved, (state, {payload}) => removeGroupThreads(state, payload))
    .addCase(CommunityScopedDeletionsLoaded, (state, {payload}) => {
      for (const deletion of Object.values(payload.deletions)) applyGroupDeletion(state, deletion)
    })
    // The user's own state of conversations
    .addCase(ACTION_SET_THREAD_STATE, (state, {payload: {joined, threadId}}) => {
      if (!threadId) return
      state.FIELD_THREAD_JOIN_STATE[threadId] = joined
      // Joining lifts the mark set by leaving; otherwise later updates of the thread would be
      // ignored.
      if (joined) delete state.leftThreadIds[threadId]
    })
    .addCase(UserLeftChat, (state, {payload: threadId}) => {
      state.FIELD_THREAD_JOIN_STATE[threadId] = false
      // With the remembered time gone, the next chat state that has a joinedAt counts as a new
      // joining, however early that time is.
      delete state.joinedAtTimestamps[threadId]
    })
    .addCase(ThreadStateLoaded, (state, {payload: {chatState, threadId}}) =>
      applyChatState(state, threadId, chatState),
    )
    .addCase(UserChatStateBatchLoaded, (state, {payload: {chatStates}}) => {
      for (const [threadId, chatState] of Object.entries(chatStates)) {
        applyChatState(state, threadId, chatState)
      }
    })
    .addCase(UnreadChatsLoaded, (state, {payload: {chats, threadType}}) => {
      for (const [threadId, chatState] of Object.entries(chats)) {
        applyChatState(state, threadId, chatState)
      }
      // The chat states above are applied for any type, but the total and the clearing below need
      // a type that has a counter.
      if (!isCountedType(threadType)) return
      // This is the number of chats, not of messages: one named chat with 2 unread messages gives
      // 1. Chats that applyChatState skipped are left out by the same test.
      state[unreadCounters[threadType]] = Object.values(chats).filter(isListed).length
      // Chats that are no longer in the list were read on another device.
      for (const [threadId, count] of Object.entries(state.threadUnreadMessages)) {
        const isGone = count > 0 && !chats[threadId]
        // The list covers a single type, so chats of other types are missing from it without
        // having been read.
        if (isGone && state.FIELD_THREADS[threadId]?.threadType === threadType) {
          setUnreadCount(state, threadId, 0)
        }
      }
    })
    .addCase(ACTION_THREAD_STATE_PER_USER_UPDATED, (state, {payload: {threadId, threadState}}) =>
      applyTopicState(state, threadId, threadState),
    )
    .addCase(ACTION_BULK_THREAD_STATE_PER_USER_UPDATED, (state, {payload}) => {
      for (const [threadId, threadState] of payload) applyTopicState(state, threadId, threadState)
    })
    .addCase(ACTION_THREAD_STATE_SHARED_UPDATED, (state, {payload: {threadId, threadState}}) =>
      applySharedTopicState(state, threadId, threadState),
    )
    .addCase(ACTION_BULK_THREAD_STATE_SHARED_UPDATED, (state, {payload}) => {
      for (const [threadId, threadState] of payload) {
        applySharedTopicState(state, threadId, threadState)
      }
    })
    .addCase(
      ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP,
      (state, {payload: {threadId, timestamp}}) => {
        advanceLastRead(state, threadId, timestamp)
        // The user has read the chat, so the count is cleared even if the timestamp is older than
        // the last message or the last-read time. advanceLastRead alone would keep it then.
        setUnreadCount(state, threadId, 0)
      },
    )
    .addCase(
      ACTION_UPDATE_THREAD_INFO_LAST_VIEWED_TIMESTAMP,
      (state, {payload: {threadId, timestamp}}) => {
        state.FIELD_THREAD_INFO_LAST_VIEWED_TIMESTAMP[threadId] = timestamp
      },
    )
    // Members
    .addCase(ACTION_UPDATE_THREAD_MEMBERS, (state, {payload: {members = {}, threadId}}) => {
      state.FIELD_THREAD_MEMBERS[threadId] = members
      // Stored together with the members, so that both always describe the same list. Missing
      // members give an empty record and a count of 0.
      state.threadMemberCounts[threadId] = Object.keys(members).length
    })
    .addCase(ACTION_STORE_PRIVATE_CHAT_LOOKUPS, (state, {payload: {chatLookups}}) => {
      state.FIELD_PRIVATE_CHAT_USER_ID_TO_THREAD_ID = chatLookups
      // The reverse lookup is rebuilt from the same data, so the two maps can't drift apart. If
      // two users pointed to one thread, the later entry would win.
      state.FIELD_PRIVATE_CHAT_THREAD_ID_TO_USER_ID = Object.fromEntries(
        Object.entries(chatLookups).map(([userId, threadId]) => [threadId, userId]),
      )
      state.directChatLookupLoaded = true
    })
    // The open conversation
    .addCase(ACTION_PUSH_THREAD, (state, {payload: {threadId}}) => {
      // Read before openThread replaces it.
      const previousId = state.CURRENT_THREAD_ID
      // Opening the chat that is already open adds no step back, and neither does opening the
      // first one. After a, b and b again, the stack holds just a.
      if (previousId && previousId !== threadId) state.FIELD_THREAD_ID_STACK.push(previousId)
      openThread(state, threadId)
    })
    .addCase(ACTION_POP_THREAD, state => openThread(state, state.FIELD_THREAD_ID_STACK.pop() ?? ''))
    .addCase(ACTION_SET_CURRENT_THREAD, (state, {payload: {threadId}}) => {
      // Going back from a thread set this way leads to no open thread, since earlier ones are
      // forgotten.
      state.FIELD_THREAD_ID_STACK = []
      openThread(state, threadId)
    })
    .addCase(ACTION_STORE_MESSAGE_DRAFT, (state, {payload: {mentions, message, threadId}}) => {
      // Mentions belong to the text they were stored with, so a draft without any also removes
      // those of the draft before it.
      state.threadMessageDrafts[threadId] = message
      if (mentions) state.threadDraftMentions[threadId] = mentions
      else delete state.threadDraftMentions[threadId]
    })
    .addCase(ACTION_PIN_SUPPORT_CHAT, (state, {payload: threadId}) => {
      // The same action pins and unpins. Unpinning deletes the entry instead of storing false.
      if (state.pinnedSupportChats[threadId]) delete state.pinnedSupportChats[threadId]
      else state.pinnedSupportChats[threadId] = true
    })
    .addCase(AppColdStart, state => {
      // State that an earlier app version stored may lack some fields.
      Object.assign(state, {...initialThreadsState, ...original(state)})
      // Messages and drafts survive a restart, but the open thread, the way back to earlier ones
      // and the loading state belong to the previous run.
      openThread(state, '')
      state.FIELD_THREAD_ID_STACK = []
      // The stored lookups remain usable, but count as not loaded until they arrive again.
      state.directChatLookupLoaded = false
      // Chats left in an earlier run can show up again as soon as data for them is loaded.
      state.leftThreadIds = {}
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialThreadsState),
)
