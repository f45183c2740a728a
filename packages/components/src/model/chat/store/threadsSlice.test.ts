/*
 * Runs sequences of actions through ThreadsReducer and checks the resulting state: messages,
 * unread counts, conversations and the persisted state at app start. The helpers build actions for
 * one shared thread id, and most tests begin at initialThreadsState. Small numbers serve as
 * timestamps, so the order of messages can be read off directly. Where a test uses toBe instead of
 * toEqual, it checks that the reducer returned the very same object, which shows that nothing was
 * written.
 */
import {SigningOutAction} from '@/model/auth/authActions'
import {EventUpdated} from '@/model/events/eventsActions'
import {
  CommunityScopedDeletionsLoaded,
  CommunityUpdated,
  UserLeftCommunity,
} from '@/model/groups/groupsActions'
import {AppColdStart} from '@/model/store/appActions'
import type {MessageRecord, UserChatState} from '../chatRecords'
import {
  ACTION_ADD_MESSAGE_UNSORTED,
  ACTION_BULK_ADD_MESSAGES,
  ACTION_COMPACT_THREAD,
  ACTION_LEAVE_THREAD,
  ACTION_POP_THREAD,
  ACTION_PUSH_THREAD,
  ACTION_REMOVE_MEDIA_FROM_MESSAGE,
  ACTION_REMOVE_THREAD,
  ACTION_START_LOADING_MORE_MESSAGES,
  ACTION_THREAD_DELETIONS_LOADED,
  ACTION_THREAD_STATE_PER_USER_UPDATED,
  ACTION_THREAD_STATE_SHARED_UPDATED,
  ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP,
  ChatPollLoaded,
  ThreadStateLoaded,
  UnreadChatsLoaded,
} from '../threadsActions'
import {SortThreadMessages} from './messageChanges'
import {ThreadsReducer} from './threadsSlice'
import {initialThreadsState, type ThreadsState} from './threadsState'

/**
 * Taken from the reducer itself, so the helpers accept whatever it accepts.
 */
type Action = Parameters<typeof ThreadsReducer>[1]

const threadId = 't'
const reduce = (...actions: Action[]) => reduceFrom(initialThreadsState, ...actions)
/**
 * Applies the actions from left to right, each to the result of the one before. Passing an earlier
 * result as the state lets a test branch into several outcomes.
 */
const reduceFrom = (state: ThreadsState, ...actions: Action[]) =>
  actions.reduce<ThreadsState>(ThreadsReducer, state)

/**
 * Later fields win over the defaults, so passing undefined, as one deletion test does with
 * content, blanks a default.
 */
const message = (fields: MessageRecord = {}): MessageRecord => ({
  content: 'Hello',
  createdAt: 1,
  ownerId: 'ann',
  ...fields,
})
const add = (
  messageId: string,
  fields?: MessageRecord,
  options?: {incrementUnreadCount?: boolean; isLocal?: boolean},
) => ACTION_ADD_MESSAGE_UNSORTED({message: message(fields), messageId, threadId, ...options})
/**
 * The list of unread timestamps is empty, so pages built here store messages without raising the
 * unread count.
 */
const page = (messages: Record<string, MessageRecord>, replacesOlder?: boolean) =>
  ACTION_BULK_ADD_MESSAGES({messages, replacesOlder, threadId, unreadMessageTimestamps: []})
const messagesOf = (state: ThreadsState) => state.FIELD_THREAD_MESSAGES[threadId]

describe('messages', () => {
  it('merges the stored copy of a message into the local one', () => {
    const local = add(
      'm',
      {createdAt: 900, media: {a: {url: 'file:a'}, failed: {url: 'file:f'}}},
      {isLocal: true},
    )
    // The stored time, 50, is earlier than the local one, 900. It must still win, because the
    // merged message is no longer local.
    const stored = add('m', {createdAt: 50, media: {a: {order: 1, url: 'https:a'}}})
    const sent = reduce(local)
    // A local time must not become the point from which the listener continues, so nothing is
    // recorded before the stored copy arrives.
    expect(sent.threadLoadedMessagesLatestTimestamp).toEqual({})
    const delivered = reduceFrom(sent, stored)
    // Media are merged by asset id: the stored entry replaces a, while the picture that is missing
    // from the stored copy stays.
    expect(messagesOf(delivered)).toEqual({
      m: message({
        createdAt: 50,
        key: 'm',
        media: {a: {order: 1, url: 'https:a'}, failed: {url: 'file:f'}},
      }),
    })
    expect(delivered.threadLoadedMessagesLatestTimestamp).toEqual({t: 50})
    // The send call may report back after the listener has delivered the message. The late local
    // copy must not undo the stored one.
    expect(reduceFrom(delivered, local)).toEqual(delivered)
    // Delivering the same stored message twice writes nothing, so even the reference stays.
    expect(reduceFrom(delivered, stored)).toBe(delivered)
  })

  it('keeps messages in the order of writing if the first ones are stored late', () => {
    const local = {isLocal: true}
    const written = [1, 2, 3].map(createdAt => add(`m${createdAt}`, {createdAt}, local))
    // Storing m1 at 50 moves m2 to 51 and m3 to 52. Storing m2 at 90 then moves m3 to 91, so the
    // final times are 50, 90 and 91.
    const state = reduce(...written, add('m1', {createdAt: 50}), add('m2', {createdAt: 90}))
    const order = SortThreadMessages(messagesOf(state)).map(([key]) => key)
    expect(order).toEqual(['m3', 'm2', 'm1'])
  })

  it('drops older messages if some were missed, but keeps unsent ones', () => {
    const existing = reduce(add('old'), add('mine', {createdAt: 2}, {isLocal: true}))
    const newest = {new: message({createdAt: 9})}
    // The page starts at 9, so the stored message at 1 goes. The unsent one at 2 is older too, but
    // has no other copy.
    expect(Object.keys(messagesOf(reduceFrom(existing, page(newest, true))))).toEqual([
      'mine',
      'new',
    ])
    expect(Object.keys(messagesOf(reduceFrom(existing, page(newest))))).toHaveLength(3)
  })

  it('keeps messages deleted, however they are loaded again', () => {
    const deleted = {createdAt: 1, deleted: true, key: 'm', ownerId: 'ann'}
    const gone = ACTION_THREAD_DELETIONS_LOADED({
      deletions: {d: {messageId: 'm', timestamp: 7}},
      threadId,
    })
    const goneFromGroup = CommunityScopedDeletionsLoaded({
      communityId: 'g',
      deletions: {d: {messageId: 'm', threadId, type: 'MESSAGE'}},
    })
    // The cases cover a deletion after the message, two deletions that arrive before it, and a
    // stored tombstone followed by a full copy. In the last one no id was remembered; the deleted
    // flag survives because the new copy doesn't mention it.
    for (const actions of [
      [add('m'), gone],
      [gone, page({m: message()})],
      [goneFromGroup, add('m')],
      [add('m', {content: undefined, deleted: true}), add('m')],
    ]) {
      expect(messagesOf(reduce(...actions))).toEqual({m: deleted})
    }
    // The time is recorded even though the deleted message was never loaded.
    expect(reduce(gone).privateThreadMostRecentDeletionTimestamp).toEqual({t: 7})
  })

  // The unsent message counts towards the threshold. 499 and 1 make 500, which is still allowed;
  // 500 and 1 make 501, so the newest 100 remain, plus the unsent one.
  it.each([
    [499, 499],
    [500, 100],
  ])('reduces %i stored messages to %i, and keeps an older unsent one', (count, kept) => {
    const messages = Object.fromEntries(
      Array.from({length: count}, (_, index) => [`m${index}`, message({createdAt: 5})]),
    )
    const unsent = ACTION_ADD_MESSAGE_UNSORTED({
      isLocal: true,
      message: message({createdAt: 1}),
      messageId: 'unsent',
      threadId,
    })
    const state = reduce(page(messages), unsent, ACTION_COMPACT_THREAD({threadId}))
    expect(Object.keys(messagesOf(state))).toHaveLength(kept + 1)
    expect(messagesOf(state)).toHaveProperty('unsent')
    // The stored messages share one timestamp, so this checks that the ones added last are treated
    // as the newest.
    expect(messagesOf(state)).toHaveProperty(`m${count - 1}`)
  })

  it('lists the most recent authors, newest first', () => {
    const state = reduce(
      page({c: message({createdAt: 3}), a: message({createdAt: 1}), b: message({ownerId: 'bo'})}),
      add('late', {createdAt: 0, ownerId: 'cy'}),
    )
    // The page is applied by time: a and b at 1, then c at 3. That gives ann, then bo before ann,
    // then ann in front again. The message at 0 is older than the latest time, 3, so cy isn't
    // listed.
    expect(state.threadMostRecentContributorUserIds).toEqual({t: ['ann', 'bo']})
  })

  it('removes a message with its last picture', () => {
    const remove = (assetId: string) =>
      ACTION_REMOVE_MEDIA_FROM_MESSAGE({assetId, messageId: 'm', threadId})
    // Removing an unknown asset must not count as removing the last one.
    const one = reduce(add('m', {media: {a: {}, b: {}}}), remove('a'), remove('unknown'))
    expect(messagesOf(one).m.media).toEqual({b: {}})
    expect(messagesOf(reduceFrom(one, remove('b')))).toEqual({})
  })

  it('keeps the open conversation’s loading state when another one loads', () => {
    const loading = reduce(
      ACTION_PUSH_THREAD({threadId: 'open'}),
      ACTION_START_LOADING_MORE_MESSAGES(),
      page({}),
    )
    // The page belongs to thread t while another thread is open, so it neither ends the loading
    // nor reports its 0 messages as the result.
    expect(loading).toMatchObject({loadingMoreMessages: true, numMessagesLoadedLast: -1})
  })
})

describe('unread counts', () => {
  const unread = {incrementUnreadCount: true}
  const directState = (fields: UserChatState = {}): UserChatState => ({
    chatName: 'Ann',
    chatType: 'chatDirect',
    ...fields,
  })

  it('counts each message after the last-read time once', () => {
    const read = ACTION_THREAD_STATE_PER_USER_UPDATED({
      threadId,
      threadState: {currentState: 'subscribed', lastReadTimestamp: 5},
    })
    // The message at 5 equals the last-read time and isn't counted. The one at 6 arrives twice,
    // but addMessage reports it as new just once.
    const state = reduce(
      read,
      add('seen', {createdAt: 5}, unread),
      add('new', {createdAt: 6}, unread),
      add('new', {createdAt: 6}, unread),
    )
    expect(state.threadUnreadMessages).toEqual({t: 1})
    const timestamp = 1
    const marked = reduceFrom(
      state,
      ACTION_UPDATE_THREAD_LAST_READ_TIMESTAMP({threadId, timestamp}),
    )
    // Marking as read clears the count even with an earlier timestamp, while the last-read time
    // stays at 5.
    expect(marked).toMatchObject({LAST_READ_TIMESTAMPS: {t: 5}, threadUnreadMessages: {t: 0}})
  })

  it('leaves out topic messages that were deleted, or read on another device', () => {
    const newest = ACTION_THREAD_STATE_SHARED_UPDATED({
      threadId,
      threadState: {lastUserMessageTimestamp: 8},
    })
    const messages = [6, 7, 8].map(createdAt => add(`m${createdAt}`, {createdAt}, unread))
    const read = ACTION_THREAD_STATE_PER_USER_UPDATED({
      threadId,
      threadState: {lastReadTimestamp: 6},
    })
    const state = reduce(newest, ...messages, read)
    // Three messages were counted. Reading up to 6 doesn't reach the last one at 8, so the count
    // isn't cleared but recounted, which leaves those at 7 and 8.
    expect(state.threadUnreadMessages).toEqual({t: 2})
    const deleted = CommunityScopedDeletionsLoaded({
      communityId: 'g',
      deletions: {d: {messageId: 'm8', threadId, type: 'MESSAGE'}},
    })
    // The deletion is applied twice on purpose: the count is derived from the remaining messages,
    // not reduced by one per deletion, so it stays at 1.
    expect(reduceFrom(state, deleted, deleted).threadUnreadMessages).toEqual({t: 1})
  })

  it('uses the count of the chat state, except for the open chat', () => {
    const chatState = directState({lastActivityTimestamp: 9, unreadCount: 3})
    const load = ThreadStateLoaded({chatState, threadId})
    expect(reduce(load).threadUnreadMessages).toEqual({t: 3})
    // The open chat gets no entry at all, rather than a count of 0.
    expect(reduce(ACTION_PUSH_THREAD({threadId}), load).threadUnreadMessages).toEqual({})
  })

  it('follows the list of unread chats, and counts only chats that are shown', () => {
    const load = (chats: Record<string, UserChatState>) =>
      UnreadChatsLoaded({chats, threadType: 'chatDirect', userId: 'me'})
    const chat = directState({lastActivityTimestamp: 9, unreadCount: 2})
    const both = reduce(load({nameless: {...chat, chatName: undefined}, t: chat}))
    // The direct chat without a name is neither stored nor counted, although it has unread
    // messages.
    expect(both).toMatchObject({threadUnreadMessages: {t: 2}, unreadDirectChats: 1})
    expect(both.FIELD_THREADS).not.toHaveProperty('nameless')
    const none = reduceFrom(both, load({}))
    // An empty list means that no direct chat is unread, so the count of the missing chat is
    // cleared too.
    expect(none).toMatchObject({threadUnreadMessages: {t: 0}, unreadDirectChats: 0})
  })
})

describe('conversations', () => {
  const chatState = {chatName: 'Trip', chatType: 'chatGroup'}
  const load = ThreadStateLoaded({chatState, threadId})

  it('hides conversations that the user has left until they are opened again', () => {
    // The second load stands for a chat state that arrives after leaving. It carries no joinedAt,
    // so it can't bring the chat back.
    const left = reduce(load, ACTION_LEAVE_THREAD({threadId}), load)
    expect(left.FIELD_THREADS).toEqual({})
    expect(reduceFrom(left, ACTION_PUSH_THREAD({threadId}), load).FIELD_THREADS).toHaveProperty('t')
    expect(reduceFrom(left, AppColdStart(), load).FIELD_THREADS).toHaveProperty('t')
  })

  it('removes the polls of a conversation together with its messages', () => {
    const poll = ChatPollLoaded({poll: {question: 'Where?'}, pollId: 'p', threadId})
    const left = reduce(load, poll, ACTION_REMOVE_THREAD({threadId}))
    expect(left.FIELD_THREAD_POLLS).toEqual({})
  })

  it('shows a conversation again once the user is added again', () => {
    const stateOf = (joinedAt: number) =>
      ThreadStateLoaded({chatState: {...chatState, joinedAt}, threadId})
    // The repeated joining time, 5, isn't later than the remembered one, so the chat stays hidden.
    // A joining time of 9 is.
    const left = reduce(stateOf(5), ACTION_LEAVE_THREAD({threadId}), stateOf(5))
    expect(left.FIELD_THREADS).toEqual({})
    expect(reduceFrom(left, stateOf(9)).FIELD_THREADS).toHaveProperty('t')
  })

  it('keeps an event’s conversation while the user is in one of its groups', () => {
    const collaborators = {b: {status: 'accepted'}, c: {status: 'invited'}}
    const shared = reduce(
      EventUpdated({event: {collaborators, communityId: 'a', name: 'Walk'}, eventId: 'e'}),
    )
    // Group c was merely invited, so the event isn't listed there.
    expect(shared.FIELD_COMMUNITY_THREAD_IDS).toEqual({a: {e: true}, b: {e: true}})
    expect(shared.FIELD_THREADS.e).toMatchObject({communityId: '', threadType: 'chatEvent'})
    const leave = (communityId: string) =>
      UserLeftCommunity({communityId, promptForFeedback: false, userId: 'me'})
    // After leaving a, the event is still listed under b. Leaving b removes the last reference and
    // the thread with it.
    expect(reduceFrom(shared, leave('a')).FIELD_THREADS).toHaveProperty('e')
    expect(reduceFrom(shared, leave('a'), leave('b')).FIELD_THREADS).toEqual({})
  })

  it('adds topics from the group’s record, and keeps references if nothing changed', () => {
    const communityThreads = {topic: {name: 'Routes'}}
    const update = (announcementThreadId?: string) =>
      CommunityUpdated({community: {announcementThreadId, communityThreads}, communityId: 'g'})
    // Without an announcement thread id the whole record is skipped, topics included.
    expect(reduce(update())).toBe(initialThreadsState)
    const state = reduce(update('news'))
    expect(Object.keys(state.FIELD_THREADS)).toEqual(['news', 'topic'])
    expect(reduceFrom(state, update('news'))).toBe(state)
  })

  it('removes a topic’s notes if the group’s record no longer has them', () => {
    const topics = (fields = {}) =>
      CommunityUpdated({
        community: {announcementThreadId: 'a', communityThreads: {t: {name: 'Shoes', ...fields}}},
        communityId: 'g',
      })
    // updateThread merges into the existing thread, so the old notes would survive if the reducer
    // didn't blank the missing field.
    expect(reduce(topics({notes: 'refused'}), topics()).FIELD_THREADS.t?.notes).toBeFalsy()
  })

  it('returns to the previous conversation, and opens none after app start', () => {
    const push = (id: string) => ACTION_PUSH_THREAD({threadId: id})
    // Pushing b while it is already open adds nothing to the stack; otherwise going back would
    // lead to b again.
    const state = reduce(push('a'), push('b'), push('b'))
    expect(reduceFrom(state, ACTION_POP_THREAD()).CURRENT_THREAD_ID).toBe('a')
    const restarted = reduceFrom(state, AppColdStart(), push('c'), ACTION_POP_THREAD())
    expect(restarted.CURRENT_THREAD_ID).toBe('')
  })
})

it('adds fields missing in persisted state, and resets at sign-out', () => {
  const old = {...initialThreadsState, threadMessageDrafts: {t: 'Hi'}}
  // Works on the copy made above, so the shared initial state keeps its field.
  Reflect.deleteProperty(old, 'deletedMessageIds')
  const state = reduceFrom(old, AppColdStart())
  expect(state).toEqual({...initialThreadsState, threadMessageDrafts: {t: 'Hi'}})
  expect(reduceFrom(state, SigningOutAction())).toBe(initialThreadsState)
})
