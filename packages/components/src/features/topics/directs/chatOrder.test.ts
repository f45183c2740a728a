/*
 * Tests the selector from createChatOrder with states built from short chat descriptions. stateOf
 * turns the descriptions into the thread records and timestamp maps that the selector reads, and
 * list formats the result as "id: name" strings. list makes a new selector for each call, while
 * the last two tests keep one over several states, because they check what it caches.
 */
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {initialThreadsState} from '@/model/chat/store/threadsState'
import {startTranslations} from '@/translations/startTranslations'
import {createChatOrder} from './chatOrder'

type Chat = ThreadRecord & {activeAt?: number; isRead?: boolean}

const stateOf = (chats: Record<string, Chat>) => {
  // Maps each chat id to a number. A missing value becomes 0, which the selector treats as no
  // activity or as never opened.
  const times = (read: (chat: Chat) => number | undefined) =>
    Object.fromEntries(Object.entries(chats).map(([id, chat]) => [id, read(chat) ?? 0]))
  // Chats count as opened unless isRead is false: Number(true) stores 1 as the read time, which
  // stops an empty chat from being hidden. activeAt and isRead are taken out of the record, since
  // the selector reads them from the timestamp maps.
  return {
    threads: {
      ...initialThreadsState,
      FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: times(({activeAt}) => activeAt),
      FIELD_THREADS: Object.fromEntries(
        Object.entries(chats).map(([threadId, {activeAt: _, isRead: __, ...thread}]) => [
          threadId,
          {threadId, ...thread},
        ]),
      ),
      LAST_READ_TIMESTAMPS: times(({isRead = true}) => Number(isRead)),
    },
  }
}
const direct = {threadType: 'chatDirect'}
const group = {threadType: 'chatGroup'}
const support = {threadType: 'support'}
const list = (chats: Record<string, Chat>, isStaff = false) =>
  createChatOrder()(stateOf(chats), isStaff).map(({name, threadId}) => `${threadId}: ${name}`)

beforeAll(() => startTranslations())

// Ben and Ann lead with the times 9 and 1. The other four have time 0, so the rank decides:
// support 0, group 1, direct 2. Dora precedes Cleo because new entries are put in reverse order
// and the sort is stable.
it('sorts by latest activity, then support chats, group chats and the last added', () =>
  expect(
    list({
      old: {...direct, activeAt: 1, name: 'Ann'},
      new: {...direct, activeAt: 9, name: 'Ben'},
      one: {...direct, name: 'Cleo'},
      two: {...direct, name: 'Dora'},
      trio: {...group},
      help: {...support, name: 'Ada'},
    }),
  ).toEqual([
    'new: Ben',
    'old: Ann',
    'help: Zorvi Support',
    'trio: Unnamed chat',
    'two: Dora',
    'one: Cleo',
  ]))

// The chat is alone in the state, so the list has a length of 1 or 0. A topic has no rank and is
// left out even though it counts as opened.
it.each<[string, Chat, boolean]>([
  ['an empty chat that was never opened', {...direct, isRead: false}, false],
  ['a new contact', {...direct, isRead: false, threadSubType: 'contact'}, true],
  ['a topic', {threadType: 'chatCommunity'}, false],
])('shows %s: %s', (_, chat, isShown) => expect(list({chat}).length).toBe(Number(isShown)))

it('hides support chats from the support team, which has them in its group', () =>
  expect(list({help: support}, true)).toEqual([]))

it('moves a chat to the top on a new message, and returns the same list if nothing has moved', () => {
  const order = createChatOrder()
  const chats = {ann: {...direct, activeAt: 1}, ben: {...direct, activeAt: 2}}
  const state = stateOf(chats)
  const first = order(state, false)
  // Only the read times differ, and both chats are visible already. The selector must return the
  // same array, not an equal one, so that useSelector can skip a render.
  const sameRecords = {...state.threads, LAST_READ_TIMESTAMPS: {ann: 5, ben: 5}}
  expect(order({threads: sameRecords}, false)).toBe(first)
  const activeAt = {ann: 3, ben: 2}
  const later = {...state.threads, FIELD_THREAD_LAST_ACTIVITY_TIMESTAMPS: activeAt}
  const second = order({threads: later}, false)
  expect(second.map(({threadId}) => threadId)).toEqual(['ann', 'ben'])
  // Ann was second in the first list. Her record hasn't changed, so the same chat object moves up
  // instead of a copy.
  expect(second[0]).toBe(first[1])
})

it('returns the same order after incremental changes as when sorting from scratch', () => {
  const order = createChatOrder()
  const ann = {...direct, activeAt: 1, name: 'Ann'}
  const ben = {...direct, activeAt: 1, name: 'Ben'}
  const help = {...support, activeAt: 3}
  // The steps cover added chats, a switch of the staff flag, a rename combined with a removal and
  // an addition, and finally the removal of all but one chat. Ben was visible until then; reading
  // his changed record must hide him again, which leaves an empty list.
  const steps: [Record<string, Chat>, boolean][] = [
    [{ann, ben}, false],
    [{ann, ben, cleo: {...direct, activeAt: 1}, help}, false],
    [{ann, ben, cleo: {...direct, activeAt: 1}, help}, true],
    [{ann: {...ann, name: 'Anna'}, ben, dora: {...group, activeAt: 2}, help}, false],
    [{ben: {...ben, isRead: false}}, false],
  ]
  for (const [chats, isStaff] of steps) {
    const state = stateOf(chats)
    expect(order(state, isStaff)).toEqual(createChatOrder()(state, isStaff))
  }
})
