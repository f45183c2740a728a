/** Runs on the phones' script engine alone, without anything of Node or of a phone. */
import '../packages/app/src/start/missingBuiltIns'
import {combineReducers} from '@reduxjs/toolkit'
import {mergeThreadItems} from '../packages/components/src/features/chat/list/threadListItems'
import type {CommunityMemberRecord} from '../packages/components/src/model/groups/communityRecords'
import {selectActiveCommunityMembers_AllSorted} from '../packages/components/src/model/members/memberSelectors'
import {createHeavyState, heavyReducers, messageArrived} from './heavyUser'
import {entriesOf, openStore} from './openStore'
import {compareTimes, median, type Ratio} from './ratio'

/** The engine's program has few words of its own. */
declare const print: (...words: unknown[]) => void

// Phones know their language; in plain names the letters alone decide.
class Collator {
  resolvedOptions = () => ({locale: 'en'})
}
Object.assign(globalThis, {Intl: {Collator}, console: {log: print}})
String.prototype.toLocaleLowerCase = String.prototype.toLowerCase

// The program's own one takes numbers only.
const {clearTimeout: stopTimer} = globalThis
globalThis.clearTimeout = timer => {
  if (timer) stopTimer(timer)
}

/** The engine's clock counts whole milliseconds: what is quicker is done many times. */
const timeOf = (times: number, work: (turn: number) => unknown) => {
  const runs = Array.from({length: 5}, (_, run) => {
    const start = Date.now()
    for (let turn = 0; turn < times; turn += 1) work(run * times + turn)
    return (Date.now() - start) / times
  })
  return median(runs)
}

const compare = (what: string, light: number, heavy: number, atMost?: number): Ratio => ({
  ...compareTimes(heavy, light),
  atMost,
  what,
})

const letters = (id: number) =>
  [...String(id)].map(digit => String.fromCharCode(97 + Number(digit))).join('')

const createMembers = (count: number) => {
  const members: Record<string, CommunityMemberRecord> = {}
  for (let id = 0; id < count; id += 1) {
    members[`user-${id}`] = {fullName: `Runner ${letters((id * 7919) % count)}`, id: `user-${id}`}
  }
  return members
}

const measureMembers = (count: number) => {
  const members = createMembers(count)
  return timeOf(5, turn => {
    const changed = {...members, 'user-0': {fullName: `Walker ${letters(turn)}`, id: 'user-0'}}
    selectActiveCommunityMembers_AllSorted({
      auth: {activeUserId: 'user-0'},
      communities: {
        FIELD_ACTIVE_COMMUNITY_ID: 'group',
        FIELD_COMMUNITY_MEMBERS: {group: changed},
      },
      ui: {},
    } as never)
  })
}

const createMessages = (count: number, from = 0) =>
  Object.fromEntries(
    Array.from({length: count}, (_, index) => {
      const key = `-Nm${from + index}`
      return [key, {content: 'Shall we meet at the gate?', createdAt: 1 + from + index, key}]
    }),
  )

const measureConversation = (count: number) => {
  const turns = 10_000 / count
  // Records of their own each time: those that were seen before cost less.
  const unseen = Array.from({length: 5 * turns}, () => createMessages(count))
  const opening = timeOf(turns, turn => mergeThreadItems({messages: unseen[turn]}, 'community'))
  const messages = createMessages(count)
  const items = mergeThreadItems({messages}, 'community')
  // The store's own copy is measured with the store.
  const heard = Array.from({length: 10}, (_, turn) => ({
    ...messages,
    ...createMessages(1, count + turn),
  }))
  const hearing = timeOf(5 * turns, turn =>
    mergeThreadItems({messages: heard[turn % 10]}, 'community', items),
  )
  return {hearing, opening}
}

/** What a start waits for, and what each message costs then. */
const measureStore = async (messages: number) => {
  const entries = entriesOf(createHeavyState(messages))
  const start = Date.now()
  const reducer = combineReducers(heavyReducers(createHeavyState(0)))
  const {dispatch, flush} = await openStore(reducer, {entries})
  const opening = Date.now() - start
  const hear = async (from: number) => {
    const before = Date.now()
    for (let id = from; id < from + 400; id += 1) {
      dispatch(messageArrived(id))
      await flush()
    }
    return (Date.now() - before) / 400
  }
  // The first ones move what was read into place.
  await hear(100_000)
  return {hearing: await hear(200_000), opening}
}

const measure = async (): Promise<Ratio[]> => {
  const [light, heavy] = [await measureStore(600), await measureStore(60_000)]
  const [few, many] = [measureConversation(100), measureConversation(10_000)]
  return [
    compare('opening the store: 60,000 messages against 600', light.opening, heavy.opening),
    compare('one new message, stored: 60,000 held against 600', light.hearing, heavy.hearing, 2),
    compare(
      'the members in their order after a change: 5,000 against 500',
      measureMembers(500),
      measureMembers(5_000),
      25,
    ),
    compare('the lines of a chat that opens: 10,000 against 100', few.opening, many.opening, 300),
    compare('its lines after a message: 10,000 against 100', few.hearing, many.hearing, 300),
  ]
}

void measure().then(
  ratios => print(JSON.stringify(ratios)),
  error => print(error.stack),
)
