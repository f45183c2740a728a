import type {Page} from 'playwright-core'
import {dispatch} from '../e2e/store.ts'
import {createChatOrder} from '../packages/components/src/features/topics/directs/chatOrder.ts'
import {ThreadsReducer} from '../packages/components/src/model/chat/store/threadsSlice.ts'
import {
  initialThreadsState,
  type ThreadsState,
} from '../packages/components/src/model/chat/store/threadsState.ts'
import {ThreadStateLoaded} from '../packages/components/src/model/chat/threadsActions.ts'
import {JoinedActiveThreadsSelector} from '../packages/components/src/model/chat/topicLists.ts'
import {CommunitiesReducer} from '../packages/components/src/model/groups/communitiesSlice.ts'
import {ActiveCommunityChanged} from '../packages/components/src/model/groups/groupsActions.ts'
import {openTopic} from '../packages/emulators/src/chat/openChat.ts'
import {createGroup} from '../packages/emulators/src/records/createGroup.ts'
import {compareTimes, median, type Ratio} from './ratio.ts'
import {type App, withApp} from './withApp.ts'

export {prepare} from './withApp.ts'

const leader = {phoneNumber: '+12025550101', userId: 'sample-leader'}

/** Adds a group whose topics have a hundred unread messages each. */
const addGroup = ({world: {database}}: App, topicCount: number) => {
  const groupId = createGroup(database, {name: `${topicCount} topics`, ownerId: leader.userId})
  const now = Date.now()
  for (let index = 0; index < topicCount; index += 1) {
    const threadId = openTopic(database, groupId, {
      createdAt: now - 1_000_000_000,
      name: `Topic ${index}`,
      ownerId: leader.userId,
      userIds: [],
    })
    const time = now - index * 1000
    const message = {content: 'Who brings the long rope?', ownerId: 'sample-neighbour-01'}
    const messages = Array.from({length: 100}, (_, id) => [
      `message-${id}`,
      {...message, createdAt: time - id},
    ])
    database.write({
      [`messages/${groupId}/${threadId}`]: Object.fromEntries(messages),
      [`threadStateShared/${groupId}/${threadId}`]: {
        lastActivityTimestamp: time,
        lastUserMessageTimestamp: time,
      },
    })
  }
  database.write({
    [`userSettings/${leader.userId}/groupSettings/${groupId}/onboardingRequired`]: null,
  })
  return groupId
}

const countBytes = async (app: App, groupId: string) => {
  const page = await app.openPhone('/directs', {signedInAs: leader.phoneNumber})
  await page.getByTestId('Directs_New').waitFor()
  let bytes = 0
  page.on('websocket', socket =>
    socket.on('framereceived', ({payload}) => {
      bytes += payload.length
    }),
  )
  await page.goto(new URL(`/topics/${groupId}`, page.url()).href)
  await page.getByText('Topic 0', {exact: true}).first().waitFor()
  await page.waitForTimeout(3000)
  await page.context().close()
  return bytes
}

/** Milliseconds from receiving a message until its chat is rendered at the top of the list. */
const timeMessages = async (page: Page, chatCount: number) => {
  const times: number[] = []
  for (let round = 1; round <= 15; round += 1) {
    const chatName = `Heard ${round}`
    const threadId = `chat-${Math.floor(chatCount / 2) + round}`
    const lastActivityTimestamp = Date.now() + round * 1000
    const chatState = {
      chatName,
      chatType: 'chatDirect',
      lastActivityTimestamp,
      lastReadTimestamp: 1,
    }
    const start = await page.evaluate(() => performance.now())
    await dispatch(page, {payload: {chatState, threadId}, type: 'threads/ThreadStateLoaded'})
    const end = await page.evaluate(async name => {
      const isRendered = () =>
        document.querySelector('[data-testid=Directs_Chat-1]')?.textContent.includes(name)
      while (!isRendered()) await new Promise(resolve => requestAnimationFrame(resolve))
      return performance.now()
    }, chatName)
    times.push(end - start)
  }
  return median(times)
}

const openChats = async (app: App, chatCount: number) => {
  const page = await app.openPhone('/directs', {signedInAs: leader.phoneNumber})
  await page.getByTestId('Directs_Chat-1').waitFor()
  const chatStates = Object.fromEntries(
    Array.from({length: chatCount}, (_, index) => [
      `chat-${index}`,
      {
        chatName: `Chat ${index}`,
        chatType: 'chatDirect',
        lastActivityTimestamp: Date.now() - index * 1000,
        lastReadTimestamp: 1,
      },
    ]),
  )
  const payload = {chatStates, userId: leader.userId}
  await dispatch(page, {payload, type: 'threads/UserChatStateBatchLoaded'})
  await page.waitForTimeout(2000)
  const time = await timeMessages(page, chatCount)
  await page.context().close()
  return time
}

/** How many record fields the selectors read when a message arrives in one of the chats. */
const countReads = (chatCount: number) => {
  let reads = 0
  const watched = (id: number) =>
    new Proxy(
      Object.freeze({name: `Chat ${id}`, threadId: `chat-${id}`, threadType: 'chatDirect'}),
      {
        get: (record, field) => {
          // Immer reads a symbol whenever it copies an object.
          if (typeof field === 'string') reads += 1
          return Reflect.get(record, field)
        },
      },
    )
  const perChat = <Value>(value: (id: number) => Value) =>
    Object.freeze(
      Object.fromEntries(Array.from({length: chatCount}, (_, id) => [`chat-${id}`, value(id)])),
    )
  const threads: ThreadsState = Object.freeze({
    ...initialThreadsState,
    FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: perChat(id => id + 1),
    FIELD_THREADS: perChat(watched),
    LAST_READ_TIMESTAMPS: perChat(() => 1),
  })
  const communities = CommunitiesReducer(undefined, ActiveCommunityChanged('group'))
  const orderChats = createChatOrder()
  const select = (state: {threads: ThreadsState}) => {
    JoinedActiveThreadsSelector({communities, ...state})
    return orderChats(state, false)
  }
  select({threads})
  reads = 0
  const chatState = {
    chatName: 'Renamed',
    chatType: 'chatDirect',
    lastActivityTimestamp: chatCount + 1,
    unreadCount: 1,
  }
  const next = ThreadsReducer(threads, ThreadStateLoaded({chatState, threadId: 'chat-7'}))
  if (select({threads: next})[0]?.name !== 'Renamed')
    throw new Error("The chat with the new message isn't at the top")
  return reads
}

export const count = async (): Promise<Ratio[]> => {
  const [few, many] = [countReads(50), countReads(5000)]
  return [
    {
      atMost: 1.5,
      detail: `${many} fields after ${few}`,
      ratio: many / few,
      label: 'Fields read for a new message in one of 5,000 chats, compared to 50',
    },
  ]
}

export const measure = () =>
  withApp(async (app): Promise<Ratio[]> => {
    const [few, many] = [addGroup(app, 10), addGroup(app, 100)]
    const bytes = [await countBytes(app, few), await countBytes(app, many)] as const
    const [fewChats, manyChats] = [await openChats(app, 50), await openChats(app, 5000)]
    return [
      {
        atMost: 1.5,
        detail: `${bytes[1]} bytes after ${bytes[0]}`,
        ratio: bytes[1] / bytes[0],
        label: 'Data received when opening a group with 100 unread topics, compared to 10',
      },
      {
        ...compareTimes(manyChats, fewChats),
        atMost: 1.5,
        label: 'Moving a chat to the top after a new message, with 5,000 chats compared to 50',
      },
    ]
  })
