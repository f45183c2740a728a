/** Runs in the Hermes command line program, without APIs of Node or React Native. */
import '../packages/app/src/start/missingBuiltIns'
import {combineReducers} from '@reduxjs/toolkit'
import {mergeThreadItems} from '../packages/components/src/features/chat/list/threadListItems'
import type {CommunityMemberRecord} from '../packages/components/src/model/groups/communityRecords'
import {selectActiveCommunityMembers_AllSorted} from '../packages/components/src/model/members/memberSelectors'
import {createHeavyState, heavyReducers, messageArrived} from './heavyUser'
import {entriesOf, openStore} from './openStore'
import {compareTimes, median, type Ratio} from './ratio'

/** Hermes' command line program has `print` instead of `console.log`. */
declare const print: (...words: unknown[]) => void

// Minimal replacement for `Intl`, which this build of Hermes lacks. The test's names are plain ASCII.
class Collator {
  resolvedOptions = () => ({locale: 'en'})
}
Object.assign(globalThis, {Intl: {Collator}, console: {log: print}})
String.prototype.toLocaleLowerCase = String.prototype.toLowerCase

// The built-in function only accepts numbers.
const {clearTimeout: stopTimer} = globalThis
globalThis.clearTimeout = timer => {
  if (timer) stopTimer(timer)
}

/** Median time in ms. The clock only has whole milliseconds, so fast work is repeated. */
const timeOf = (times: number, work: (turn: number) => unknown) => {
  const runs = Array.from({length: 5}, (_, run) => {
    const start = Date.now()
    for (let turn = 0; turn < times; turn += 1) work(run * times + turn)
    return (Date.now() - start) / times
  })
  return median(runs)
}

const compare = (label: string, light: number, heavy: number, atMost?: number): Ratio => ({
  ...compareTimes(heavy, light),
  atMost,
  label,
})

const toLetters = (id: number) =>
  [...String(id)].map(digit => String.fromCharCode(97 + Number(digit))).join('')

const createMembers = (count: number) => {
  const members: Record<string, CommunityMemberRecord> = {}
  for (let id = 0; id < count; id += 1) {
    members[`user-${id}`] = {fullName: `Runner ${toLetters((id * 7919) % count)}`, id: `user-${id}`}
  }
  return members
}

const measureMembers = (count: number) => {
  const members = createMembers(count)
  return timeOf(5, turn => {
    const changed = {...members, 'user-0': {fullName: `Walker ${toLetters(turn)}`, id: 'user-0'}}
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
  // New records for each run: selectors cache the results for known ones.
  const newMessages = Array.from({length: 5 * turns}, () => createMessages(count))
  const opening = timeOf(turns, turn =>
    mergeThreadItems({messages: newMessages[turn]}, 'community'),
  )
  const messages = createMessages(count)
  const items = mergeThreadItems({messages}, 'community')
  // Prepared in advance, because copying the messages belongs to the store benchmark.
  const messagesAfter = Array.from({length: 10}, (_, turn) => ({
    ...messages,
    ...createMessages(1, count + turn),
  }))
  const updating = timeOf(5 * turns, turn =>
    mergeThreadItems({messages: messagesAfter[turn % 10]}, 'community', items),
  )
  return {updating, opening}
}

/** Time to open the store, and to add a message. */
const measureStore = async (messages: number) => {
  const entries = entriesOf(createHeavyState(messages))
  const start = Date.now()
  const reducer = combineReducers(heavyReducers(createHeavyState(0)))
  const {dispatch, flush} = await openStore(reducer, {entries})
  const opening = Date.now() - start
  const addMessages = async (from: number) => {
    const before = Date.now()
    for (let id = from; id < from + 400; id += 1) {
      dispatch(messageArrived(id))
      await flush()
    }
    return (Date.now() - before) / 400
  }
  // The first messages are slower, because they convert the restored state.
  await addMessages(100_000)
  return {updating: await addMessages(200_000), opening}
}

const measure = async (): Promise<Ratio[]> => {
  const [light, heavy] = [await measureStore(600), await measureStore(60_000)]
  const [few, many] = [measureConversation(100), measureConversation(10_000)]
  return [
    compare(
      'Opening the store with 60,000 messages, compared to 600',
      light.opening,
      heavy.opening,
    ),
    compare(
      'Storing a new message with 60,000 stored messages, compared to 600',
      light.updating,
      heavy.updating,
      2,
    ),
    compare(
      'Sorting the members after a change, 5,000 compared to 500',
      measureMembers(500),
      measureMembers(5_000),
      25,
    ),
    compare(
      'Building the rows of a chat with 10,000 messages, compared to 100',
      few.opening,
      many.opening,
      300,
    ),
    compare(
      'Updating its rows after a new message, 10,000 compared to 100',
      few.updating,
      many.updating,
      300,
    ),
  ]
}

void measure().then(
  ratios => print(JSON.stringify(ratios)),
  error => print(error.stack),
)
