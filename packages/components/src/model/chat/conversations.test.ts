import {configureStore} from '@reduxjs/toolkit'
import {getDatabase, goOffline, goOnline} from 'firebase/database'
import {LoggingService} from '@/model/analytics/LoggingService'
import {SignedInAction} from '@/model/auth/authActions'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {CleanUpAllSharedListeners} from '@/model/data/database/Listeners'
import {signInLeader, startTestBackEnd, until} from '@/model/data/testBackEnd'
import {isInForeground} from '@/model/device/isInForeground'
import {OneCommunityMemberUpdated} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {AppColdStart} from '@/model/store/appActions'
import type {RootState} from '@/model/store/RootState'
import {SendState} from '@/model/store/sendState'
import type {AppStore} from '@/model/store/store'
import {ContentSendStateSelector} from '@/model/store/uiSelectors'
import {runFunction} from '@emulators/functions/functionsServer'
import {
  AttachCommunityChatListeners,
  AttachCommunityPerUserThreadStateListener,
  AttachCommunityThreadStateListener,
  AttachEventChatListeners,
  AttachPrivateChatListeners,
  ChatFirebase,
  type ChatCursor,
  LoadPrivateChats,
} from './ChatFirebase'
import {getScrollMessages} from './content/messages'
import {AttachListenersForOnePrivateChat, AttachThreadListeners} from './content/threadListeners'
import {FirebaseCreateDirectChat} from './conversations'
import {FirebaseJoinConversation} from './participation'
import {FirebaseUpdateThreadLastReadTimestamp} from './markAsRead'
import {ACTION_REACTIONS_UPDATED} from './reactions/reactionsActions'
import {FirebaseRemoveMessage} from './removeMessage'
import {FirebaseAddMessageToCommunityChat, waitAndCheckStored} from './sendMessage'
import {
  ACTION_SET_CURRENT_THREAD,
  ACTION_SET_THREAD_STATE,
  ACTION_UPDATE_THREAD,
  ClearMessage,
} from './threadsActions'
import {
  AllThreadJoinStatesSelector,
  AllThreadLastReadTimestampsSelector,
  AllThreadLastUserMessageTimestampsSelector,
  AllThreadMessagesSelector,
  AllThreadsSelector,
  selectThreadNumUnreadMessages,
  selectUnreadPrivateChats,
} from './threadsSelectors'

jest.mock('@/model/device/isInForeground', () => ({isInForeground: jest.fn(() => true)}))

const communityId = 'sample-runners'
const userId = 'sample-leader'
const friendId = 'sample-member'
const topicId = 'sample-saturdays'
const logger = new LoggingService()
const queryClient = createQueryClient()

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>

beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
})
afterAll(() => backEnd.stop())
beforeEach(() => backEnd.world.faults.clear())
afterEach(CleanUpAllSharedListeners)

const read = (path: string) => backEnd.world.database.read<Record<string, object>>(path) ?? {}
const write = (values: Record<string, unknown>) => backEnd.world.database.write(values)

/** Waits long enough to check that something does not happen. */
const waitBriefly = () => new Promise(resolve => setTimeout(resolve, 100))

const openApp = (stored?: RootState) => {
  const store: Pick<AppStore<RootState>, 'dispatch' | 'getState'> = configureStore({
    middleware: getDefault => getDefault({immutableCheck: false, serializableCheck: false}),
    preloadedState: stored,
    reducer: rootReducer,
  })
  store.dispatch(AppColdStart())
  store.dispatch(SignedInAction(userId))
  const {dispatch, getState} = store
  const messages = (threadId = topicId) => AllThreadMessagesSelector(getState())[threadId] ?? {}
  return {dispatch, getState, messages}
}

const listenToTopic = (threadId = topicId) =>
  AttachThreadListeners({communityId, queryClient, threadId, userId})
const listenToChat = (threadId: string, threadType = 'chatDirect') =>
  AttachListenersForOnePrivateChat({queryClient, threadId, threadType})

/** Calls the back end as another user. */
const call = (name: string, data: Record<string, unknown>, personId = friendId) => {
  const {world} = backEnd
  const person = {
    claims: {},
    email: '',
    isAnonymous: false,
    phoneNumber: '',
    userId: personId,
  }
  return runFunction(name, {data}, {person, world})
}
let lastId = 0
const sendAsFriend = async (threadId: string, content: string, name = 'threads-sendNewMessage') => {
  const messageId = `said-${++lastId}`
  await call(name, {message: {content, ownerId: friendId}, messageId, threadId})
  return messageId
}

describe('a topic', () => {
  it('adds and counts each message once, and resets the count when read', async () => {
    const {dispatch, getState, messages} = openApp()
    const unread = () => selectThreadNumUnreadMessages(getState())[topicId]
    dispatch(OneCommunityMemberUpdated({communityId, member: {joinTimestamp: Date.now()}, userId}))
    dispatch(listenToTopic())
    await until(() => Object.keys(messages()).length === 100)
    expect(unread()).toBe(0)
    const first = await sendAsFriend(topicId, 'One')
    await sendAsFriend(topicId, 'Two')
    await until(() => unread() === 2)
    expect(messages()[first]).toMatchObject({content: 'One', ownerId: friendId})
    const threadType = 'communityThread'
    const thread = {communityId, threadId: topicId, threadType, userId}
    await dispatch(FirebaseUpdateThreadLastReadTimestamp(thread))
    expect(unread()).toBe(0)

    dispatch(ACTION_SET_CURRENT_THREAD({threadId: topicId}))
    const third = await sendAsFriend(topicId, 'Three')
    await until(() => third in messages())
    expect(unread()).toBe(0)
    // The system may close the app before the user returns to the topic.
    jest.mocked(isInForeground).mockReturnValueOnce(false)
    await sendAsFriend(topicId, 'Four')
    await until(() => unread() === 1)
  })

  it('doesn’t mark a topic as read when the connection opens later', async () => {
    const {dispatch} = openApp()
    const threadType = 'communityThread'
    goOffline(getDatabase())
    const marking = dispatch(
      FirebaseUpdateThreadLastReadTimestamp({communityId, threadId: topicId, threadType, userId}),
    )
    setTimeout(() => goOnline(getDatabase()), 1500)
    await expect(marking).rejects.toMatchObject({code: 'database/disconnected'})
  })

  it('marks a topic as read on all devices of a user who writes in it', async () => {
    const {dispatch, getState, messages} = openApp()
    const unread = () => selectThreadNumUnreadMessages(getState())[topicId]
    const writtenAt = () => AllThreadLastUserMessageTimestampsSelector(getState())[topicId] ?? 0
    dispatch(OneCommunityMemberUpdated({communityId, member: {joinTimestamp: Date.now()}, userId}))
    dispatch(AttachCommunityThreadStateListener(communityId))
    dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
    dispatch(listenToTopic())
    await until(() => Object.keys(messages()).length === 100 && writtenAt() > 0)
    await sendAsFriend(topicId, 'One')
    await until(() => unread() === 1)
    const before = writtenAt()
    const message = {content: 'Two', ownerId: userId}
    const reply = {message, messageId: 'from-other-device', threadId: topicId}
    await call('threads-sendNewMessage', reply, userId)
    await until(() => writtenAt() > before && unread() === 0)
    expect(AllThreadLastReadTimestampsSelector(getState())[topicId]).toBe(writtenAt())
  })

  it('loads all missed messages when scrolling back, and shows deleted ones as deleted', async () => {
    const {dispatch, getState, messages} = openApp()
    dispatch(listenToTopic())
    await until(() => Object.keys(messages()).length === 100)
    CleanUpAllSharedListeners()
    const [forgotten] = Object.keys(messages())
    const now = Date.now()
    const missed = Array.from({length: 250}, (_, index) => [
      `messages/${communityId}/${topicId}/missed-${index}`,
      // Many have the same timestamp.
      {content: `${index}`, createdAt: now + Math.floor(index / 20), ownerId: friendId},
    ])
    write(Object.fromEntries(missed))
    await call(
      'api-remove',
      {communityId, messageId: forgotten, threadId: topicId, type: 'message'},
      userId,
    )

    const next = openApp(getState())
    next.dispatch(listenToTopic())
    await until(() => 'missed-249' in next.messages())
    const thread = {communityId, threadId: topicId, threadType: 'communityThread'}
    for (let page = 0; page < 7; page += 1) await next.dispatch(getScrollMessages(thread))
    const stored = read(`messages/${communityId}/${topicId}`)
    expect(Object.keys(next.messages()).sort()).toEqual(Object.keys(stored).sort())
    expect(next.messages()[forgotten]).toMatchObject({deleted: true})
    expect(next.messages()[forgotten]).not.toHaveProperty('content')
  })

  it('shows that the user has joined a topic on another device', async () => {
    const {dispatch, getState} = openApp()
    write({[`threadState/${userId}/${communityId}/sample-shoes`]: null})
    dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
    const joined = () => AllThreadJoinStatesSelector(getState())
    await until(() => joined()[topicId] === true)
    expect(joined()['sample-shoes']).toBeUndefined()
    await FirebaseJoinConversation(userId, communityId, 'sample-shoes', 'communityThread')
    await until(() => joined()['sample-shoes'] === true)
    expect(read(`threadMembers/${communityId}/sample-shoes`)).toHaveProperty(userId)
  })

  it.each([null, {lastReadTimestamp: 1}])(
    'resets a refused topic with state %j to not joined',
    async known => {
      const threadId = 'not-for-them'
      const path = `threadState/${userId}/${communityId}/${threadId}`
      write({[path]: known})
      const {dispatch, getState} = openApp()
      const isJoined = (state = getState()) => AllThreadJoinStatesSelector(state)[threadId] === true
      const thread = {threadType: 'communityThread'}
      dispatch(ACTION_UPDATE_THREAD({communityId, thread, threadId}))
      dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
      await until(() => AllThreadJoinStatesSelector(getState())[topicId] === true)
      const join = FirebaseJoinConversation(userId, communityId, threadId, 'communityThread')
      await expect(join).rejects.toMatchObject({code: 'database/permission-denied'})
      expect(isJoined()).toBe(false)
      CleanUpAllSharedListeners()

      // The persisted state if the app is closed before the back end gets the request.
      dispatch(ACTION_SET_THREAD_STATE({joined: true, threadId}))
      const next = openApp(getState())
      next.dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
      await until(() => !isJoined(next.getState()))
    },
  )
})

const send = (messageId: string, content = 'Mine') =>
  FirebaseAddMessageToCommunityChat(
    communityId,
    topicId,
    messageId,
    {content, mentions: null, ownerId: userId},
    logger,
  )

describe('sending a message', () => {
  const stateOf = (state: RootState, messageId: string) =>
    ContentSendStateSelector(state, messageId)

  it('keeps a message that the back end refuses, and can resend it with the same id', async () => {
    const {dispatch, getState, messages} = openApp()
    dispatch(listenToTopic())
    backEnd.world.faults.set('threads-sendNewMessage', {code: 'unavailable', times: 2})
    await expect(dispatch(send('mine-1'))).rejects.toMatchObject({code: 'unavailable'})
    expect(stateOf(getState(), 'mine-1')).toBe(SendState.ERROR)
    await dispatch(send('mine-1'))
    await until(() => !messages()['mine-1'].isLocal)
    expect(stateOf(getState(), 'mine-1')).toBe(SendState.SUCCESS)
  })

  it('treats a message as sent if only the response is lost, and stores it once', async () => {
    const {dispatch, getState} = openApp()
    const fault = {code: 'unavailable', isLate: true, times: 1}
    backEnd.world.faults.set('threads-sendNewMessage', fault)
    await dispatch(send('mine-2'))
    expect(stateOf(getState(), 'mine-2')).toBe(SendState.SUCCESS)
    const before = read(`messages/${communityId}/${topicId}`)['mine-2']
    await dispatch(send('mine-2'))
    expect(read(`messages/${communityId}/${topicId}`)['mine-2']).toEqual(before)
  })

  it.each([
    ['delayed', '', ['first', 'second']],
    ['refused', 'permission-denied', ['second', 'first']],
  ])('sends messages in order while the first one is %s', async (_, code, expected) => {
    const {dispatch} = openApp()
    backEnd.world.faults.set('threads-sendNewMessage', {code, delay: 200, times: 1})
    const first = dispatch(send('first')).catch(() => dispatch(send('first')))
    await Promise.all([dispatch(send('second')), first])
    const stored = read(`messages/${communityId}/${topicId}`) as Record<string, {createdAt: number}>
    const order = expected.toSorted((a, b) => stored[a].createdAt - stored[b].createdAt)
    expect(order).toEqual(expected)
    write(Object.fromEntries(order.map(id => [`messages/${communityId}/${topicId}/${id}`, null])))
  })

  it('drops queued messages at sign-out', async () => {
    const {dispatch} = openApp()
    backEnd.world.faults.set('threads-sendNewMessage', {code: '', delay: 200, times: 1})
    const both = Promise.all([dispatch(send('sending')), dispatch(send('waiting'))])
    await waitBriefly()
    // As during a sign-out.
    CleanUpAllSharedListeners()
    await both
    const stored = read(`messages/${communityId}/${topicId}`)
    expect([stored['sending'], stored.waiting]).toEqual([expect.anything(), undefined])
    write({[`messages/${communityId}/${topicId}/sending`]: null})
  })
})

it('sends the next message if one hangs, and skips queued messages that were cleared', async () => {
  const {dispatch, messages} = openApp()
  backEnd.world.faults.set('threads-sendNewMessage', {code: '', delay: 6000, times: 1})
  const hanging = dispatch(send('hanging'))
  const cleared = dispatch(send('cleared'))
  const after = dispatch(send('after'))
  dispatch(ClearMessage({messageId: 'cleared', threadId: topicId}))
  await Promise.all([cleared, after])
  const stored = read(`messages/${communityId}/${topicId}`)
  expect(Object.keys(stored)).toContain('after')
  expect(Object.keys(stored)).not.toContain('hanging')
  expect(Object.keys(stored)).not.toContain('cleared')
  expect(messages()).not.toHaveProperty('cleared')
  await hanging
}, 15_000)

it('waits for a message that is being sent, but not for a queued one', async () => {
  const {dispatch} = openApp()
  backEnd.world.faults.set('threads-sendNewMessage', {code: '', delay: 300, times: 1})
  const both = Promise.all([dispatch(send('sending')), dispatch(send('next'))])
  await waitBriefly()
  expect(await waitAndCheckStored('next')).toBe(false)
  expect(await waitAndCheckStored('sending')).toBe(true)
  expect(read(`messages/${communityId}/${topicId}`)).toHaveProperty('sending')
  await both
})

describe('private chats', () => {
  it('creates one direct chat for two users, and clears its badge when read', async () => {
    const {dispatch, getState} = openApp()
    dispatch(ChatFirebase.AttachUnreadChatListeners(true))
    const threadId = await dispatch(FirebaseCreateDirectChat(['sample-supporter'], logger))
    expect(await dispatch(FirebaseCreateDirectChat(['sample-supporter'], logger))).toBe(threadId)
    const back = await call('chat-createNewChat', {userIds: [userId]}, 'sample-supporter')
    expect(back).toMatchObject({threadId})

    await until(() => selectUnreadPrivateChats(getState()) > 0)
    const before = selectUnreadPrivateChats(getState())
    const message = {content: 'Hi', ownerId: 'sample-supporter'}
    const sent = {message, messageId: 'hi', threadId}
    await call('chat-sendNewMessage', sent, 'sample-supporter')
    await until(() => selectUnreadPrivateChats(getState()) === before + 1)
    expect(AllThreadsSelector(getState())[threadId]).toMatchObject({name: 'Ines Castellano'})
    const thread = {communityId: '', threadId, threadType: 'chatDirect', userId}
    await dispatch(FirebaseUpdateThreadLastReadTimestamp(thread))
    await until(() => selectUnreadPrivateChats(getState()) === before)
  })

  it('keeps chats that leave the list of recent ones, and removes deleted ones', async () => {
    const {dispatch, getState} = openApp()
    dispatch(AttachPrivateChatListeners())
    const chats = () => AllThreadsSelector(getState())
    await until(() => 'sample-direct-1' in chats())
    const states = `userChatState/direct/${userId}`
    for (let chat = 20; chat < 31; chat += 1) {
      write({[`${states}/sample-direct-${chat}/lastActivityTimestamp`]: Date.now() + chat})
    }
    await until(() => 'sample-direct-30' in chats())
    await waitBriefly()
    expect(chats()).toHaveProperty('sample-direct-1')
    write({[`${states}/sample-direct-30`]: null})
    await until(() => !('sample-direct-30' in chats()))
  })

  it('removes a group’s chat if the user was removed from it while the app was closed', async () => {
    const threadId = 'sample-captains-table'
    const {dispatch, getState} = openApp()
    dispatch(AttachCommunityChatListeners(communityId, userId))
    await until(() => threadId in AllThreadsSelector(getState()))
    CleanUpAllSharedListeners()
    const state = `userChatState/community/${communityId}/${userId}/${threadId}`
    const existing = read(state)
    write({[state]: null})
    const later = openApp(getState())
    expect(AllThreadsSelector(later.getState())).toHaveProperty(threadId)
    later.dispatch(AttachCommunityChatListeners(communityId, userId))
    await until(() => !(threadId in AllThreadsSelector(later.getState())))
    write({[state]: existing})
  })

  it('removes an open chat when the user is removed from it', async () => {
    const threadId = 'sample-trio-1'
    const threadType = 'chatGroup'
    const {dispatch, getState} = openApp()
    const chat = {communityId: '', threadId, threadType, userId}
    dispatch(ChatFirebase.AttachOneUserChatStateListener(chat))
    await until(() => threadId in AllThreadsSelector(getState()))
    await call('api-remove', {threadId, type: 'chatMember', userId}, userId)
    await waitBriefly()
    expect(AllThreadsSelector(getState())).not.toHaveProperty(threadId)
  })

  it('keeps an event’s chat as not joined if the user has left it on another device', async () => {
    const threadId = 'sample-now'
    const chat = {communityId: '', threadId, threadType: 'chatEvent', userId}
    const away = openApp()
    away.dispatch(ChatFirebase.AttachOneUserChatStateListener(chat))
    const isJoined = ({getState}: typeof away) => AllThreadJoinStatesSelector(getState())[threadId]
    await until(() => isJoined(away) === true)
    CleanUpAllSharedListeners()
    await call('api-remove', {threadId, type: 'chatMember', userId}, userId)
    const back = openApp(away.getState())
    back.dispatch(ChatFirebase.AttachOneUserChatStateListener(chat))
    const inList = openApp(away.getState())
    inList.dispatch(AttachEventChatListeners(userId))
    await until(() => isJoined(back) === false && isJoined(inList) === false)
    expect(AllThreadsSelector(back.getState())).toHaveProperty(threadId)
  })

  it('loads all chats page by page, even with equal or missing timestamps', async () => {
    const states = read(`userChatState/direct/${userId}`)
    const ids = Object.keys(states)
    const times = ids.map((id, index) => [
      `userChatState/direct/${userId}/${id}/lastActivityTimestamp`,
      index % 3 ? 5 : null,
    ])
    write(Object.fromEntries(times))
    const found: string[] = []
    let cursor: ChatCursor | undefined
    for (let page = 0; page < 6; page += 1) {
      const chats = await LoadPrivateChats({
        batchSize: 10,
        cursor,
        threadType: 'chatDirect',
        userId,
      })
      found.push(...Object.keys(chats))
      const [last] = Object.entries(chats).sort(
        ([oneId, one], [otherId, other]) =>
          (one.lastActivityTimestamp ?? 0) - (other.lastActivityTimestamp ?? 0) ||
          (oneId < otherId ? -1 : 1),
      )
      if (!last) break
      const lastActivityTimestamp = last[1].lastActivityTimestamp ?? null
      cursor = {lastActivityTimestamp, threadId: last[0]}
    }
    expect(found.sort()).toEqual(ids.sort())
  })

  it('hides messages from before the user joined', async () => {
    const {dispatch, getState, messages} = openApp()
    const threadId = 'sample-picnic'
    dispatch(listenToChat(threadId, 'chatGroup'))
    await waitBriefly()
    expect(messages(threadId)).toEqual({})
    write({[`userChatState/group/${userId}/${threadId}/joinedAt`]: Date.now()})
    const chat = {communityId: '', threadId, threadType: 'chatGroup', userId}
    dispatch(ChatFirebase.AttachOneUserChatStateListener(chat))
    await until(() => threadId in AllThreadsSelector(getState()))
    dispatch(listenToChat(threadId, 'chatGroup'))
    await sendAsFriend(threadId, 'Welcome', 'chat-sendNewMessage')
    await until(() => Object.keys(messages(threadId)).length > 0)
    expect(Object.values(messages(threadId)).map(({content}) => content)).toEqual(['Welcome'])
  })

  it('deletes a message on other devices, even if they were offline', async () => {
    const threadId = 'sample-direct-member'
    const away = openApp()
    away.dispatch(listenToChat(threadId))
    await until(() => Object.keys(away.messages(threadId)).length > 0)
    CleanUpAllSharedListeners()
    const place = {communityId: '', threadId, threadType: 'chatDirect'}
    const messageId = `${threadId}-2`
    await FirebaseRemoveMessage({...place, logger, messageId, ownerId: userId})
    const other = {...place, logger, messageId: `${threadId}-1`, ownerId: userId}
    await expect(FirebaseRemoveMessage(other)).rejects.toMatchObject({
      code: 'database/permission-denied',
    })
    const back = openApp(away.getState())
    back.dispatch(listenToChat(threadId))
    await until(() => back.messages(threadId)[messageId].deleted === true)
    expect(read(`chatMessages/${threadId}`)[messageId]).not.toHaveProperty('content')
  })

  it('keeps a message if the back end refuses its deletion', async () => {
    const threadId = 'sample-direct-member'
    const {dispatch, messages} = openApp()
    dispatch(listenToChat(threadId))
    const messageId = `${threadId}-1`
    await until(() => messageId in messages(threadId))
    await waitBriefly()
    const place = {communityId: '', threadId, threadType: 'chatDirect'}
    const removing = FirebaseRemoveMessage({...place, logger, messageId, ownerId: userId})
    await expect(removing).rejects.toMatchObject({code: 'database/permission-denied'})
    expect(messages(threadId)[messageId]).not.toHaveProperty('deleted')
  })

  it('refuses users who add themselves to a chat', async () => {
    const threadId = 'sample-support-sample-member'
    const joining = FirebaseJoinConversation(userId, '', threadId, 'support')
    await expect(joining).rejects.toMatchObject({code: 'database/permission-denied'})
  })
})

it('removes reactions that were withdrawn while the app was closed', async () => {
  const threadId = 'sample-general'
  const closed = openApp()
  const reactionsTo = (state: RootState, line: number) =>
    Object.keys(state.reactions.FIELD_MESSAGE_TO_REACTIONS[threadId]?.[`${threadId}-${line}`] ?? {})
  closed.dispatch(listenToTopic(threadId))
  await until(() => reactionsTo(closed.getState(), 2).length === 4)
  CleanUpAllSharedListeners()
  const reaction = {aggregatorId: threadId, entityId: `${threadId}-2`, entityType: 'message'}
  await call('api-remove', {...reaction, symbol: '❤️', type: 'my-reactions'}, 'sample-neighbour-11')
  const next = openApp(closed.getState())
  next.dispatch(listenToTopic(threadId))
  await until(() => reactionsTo(next.getState(), 2).length === 3)
  // Another device whose clock is slow.
  const given = {...reaction, createdAt: Date.now() - 60_000, id: 'late', symbol: '🔥'}
  await call('api-create', {...given, type: 'reaction'})
  await until(() => reactionsTo(next.getState(), 2).includes('late'))
  await call('api-remove', {...reaction, symbol: '🔥', type: 'my-reactions'})
  await until(() => reactionsTo(next.getState(), 2).length === 3)
  expect(reactionsTo(next.getState(), 2)).not.toContain('late')
})

it('loads all reactions after a start if the app was closed while they were first loading', async () => {
  const threadId = 'sample-general'
  const closed = openApp()
  const message = {entityId: `${threadId}-1`, entityType: 'message'}
  const reactions = {own: {...message, createdAt: Date.now(), symbol: '🔥', userId}}
  closed.dispatch(ACTION_REACTIONS_UPDATED({isLocal: true, reactions, threadId}))
  const {dispatch, getState} = openApp(closed.getState())
  dispatch(listenToTopic(threadId))
  const messageIds = () => Object.keys(getState().reactions.FIELD_MESSAGE_TO_REACTIONS[threadId])
  await until(() => messageIds().length > 1)
  expect(messageIds()).toContain(`${threadId}-2`)
})

it('loads only the newest reactions again when a conversation with thousands is opened', async () => {
  const threadId = 'sample-coffee'
  const reactions = Object.fromEntries(
    Array.from({length: 1500}, (_, index) => {
      const entity = {entityId: 'm', entityType: 'message', symbol: '👍', userId}
      return [`r-${index}`, {...entity, createdAt: 1000 + index}]
    }),
  )
  write({[`reactions/${threadId}`]: reactions})
  const {dispatch, getState} = openApp()
  dispatch(ACTION_REACTIONS_UPDATED({reactions, threadId}))
  const stored = () => Object.keys(getState().reactions.FIELD_MESSAGE_TO_REACTIONS[threadId].m)
  // Removed while the app was closed. The first one is too old to be loaded again.
  write({[`reactions/${threadId}/r-900`]: null, [`reactions/${threadId}/r-1100`]: null})
  dispatch(listenToTopic(threadId))
  await until(() => !stored().includes('r-1100'))
  expect(stored()).toHaveLength(1499)
})
