import {closeSync, mkdtempSync, openSync, rmSync, writeSync} from 'node:fs'
import {tmpdir} from 'node:os'
import path from 'node:path'
import {combineReducers} from '@reduxjs/toolkit'
import {ACTION_REACTIONS_UPDATED} from '../packages/components/src/model/chat/reactions/reactionsActions.ts'
import {createMemoryStoreStorage} from '../packages/components/src/model/store/storage/memoryStoreStorage.ts'
import {StoredTree} from '../packages/components/src/model/store/storage/StoredTree.ts'
import type {StoreStorage} from '../packages/components/src/model/store/storage/StoreStorage.ts'
import {startStore} from '../packages/components/src/model/store/store.ts'
import {createHeavyState, heavyReducers, messageArrived} from './heavyUser.ts'
import {median, type Ratio, timeOf} from './ratio.ts'

const reportUnreadable = (place: string) => console.log('unreadable:', place)

const entriesOf = (state: Record<string, unknown>) => {
  const entries = new Map<string, string>()
  for (const [key, text] of new StoredTree([], reportUnreadable).update(state)) {
    if (text !== null) entries.set(key, text)
  }
  return entries
}

/** Appends each change to a file, as the phone's key-value storage does. */
const createFileStorage = (entries: Map<string, string>, file: number) => {
  const written = {characters: 0}
  const storage: StoreStorage = {
    ...createMemoryStoreStorage(entries),
    write: async changes => {
      for (const [key, text] of changes) {
        writeSync(file, `${key}${text}`)
        written.characters += text?.length ?? 0
      }
    },
  }
  return {storage, written}
}

const startWith = async (state: ReturnType<typeof createHeavyState>, file: number) => {
  const {storage, written} = createFileStorage(entriesOf(state), file)
  const {persistor, store} = startStore({
    logError: message => console.log(message),
    persistBlacklist: [],
    reducer: combineReducers(heavyReducers(createHeavyState(0))),
    storage,
  })
  await new Promise<void>(resolve => persistor.subscribe(resolve))
  const {dispatch} = store
  const flush = () => persistor.flush()
  return {dispatch, flush, written}
}

const measureMessage = async (file: number): Promise<Ratio> => {
  const lightStore = await startWith(createHeavyState(600), file)
  const heavyStore = await startWith(createHeavyState(), file)
  const receive = async ({dispatch, flush}: typeof heavyStore, id: number) => {
    dispatch(messageArrived(id))
    await flush()
  }
  const times: {heavy: number[]; light: number[]} = {heavy: [], light: []}
  const warmUp = 400
  for (let count = 0; count < warmUp + 400; count++) {
    const light = await timeOf(() => receive(lightStore, 100_000 + count))
    const heavy = await timeOf(() => receive(heavyStore, 100_000 + count))
    if (count < warmUp) continue
    times.light.push(light)
    times.heavy.push(heavy)
  }
  const [light, heavy] = [median(times.light), median(times.heavy)]
  const kilobytes = heavyStore.written.characters / (warmUp + 400) / 1000
  return {
    atMost: 1.5,
    detail: `${heavy.toFixed(3)} ms and ${kilobytes.toFixed(1)} KB written, against ${light.toFixed(3)} ms`,
    ratio: heavy / light,
    what: 'one new message, written to the device: 60,000 held against 600',
  }
}

/** As many messages as a conversation keeps. */
const messagesReactedTo = 100

const reaction = (id: number) => ({
  createdAt: 1_790_000_000_000 + id,
  entityId: `message-${id % messagesReactedTo}`,
  entityType: 'message',
  symbol: '🔥',
  userId: `user-${id}`,
})

/** A conversation with so many reactions, to which others are added. */
const startReacting = async (held: number, file: number) => {
  const threadId = 'chat'
  const {dispatch, flush} = await startWith(createHeavyState(600), file)
  const react = async (from: number, count: number) => {
    const ids = Array.from({length: count}, (_, index) => from + index)
    const reactions = Object.fromEntries(ids.map(id => [`reaction-${id}`, reaction(id)]))
    dispatch(ACTION_REACTIONS_UPDATED({reactions, threadId}))
    await flush()
  }
  await react(0, held)
  return (id: number) => react(id, 1)
}

const measureReaction = async (file: number): Promise<Ratio> => {
  const reactInQuiet = await startReacting(45, file)
  const reactInBusy = await startReacting(4_500, file)
  const times: {heavy: number[]; light: number[]} = {heavy: [], light: []}
  for (let count = 0; count < 600; count++) {
    const light = await timeOf(() => reactInQuiet(10_000 + count))
    const heavy = await timeOf(() => reactInBusy(10_000 + count))
    if (count < 300) continue
    times.light.push(light)
    times.heavy.push(heavy)
  }
  const [light, heavy] = [median(times.light), median(times.heavy)]
  return {
    atMost: 2,
    detail: `${heavy.toFixed(3)} ms against ${light.toFixed(3)} ms`,
    ratio: heavy / light,
    what: 'one new reaction, written to the device: 4,500 in the conversation against 45',
  }
}

const measureRestore = async (): Promise<Ratio> => {
  const state = createHeavyState()
  const entries = entriesOf(state)
  const text = JSON.stringify(state)
  const times: {parse: number[]; restore: number[]} = {parse: [], restore: []}
  for (let count = 0; count < 9; count++) {
    times.parse.push(await timeOf(() => JSON.parse(text)))
    times.restore.push(await timeOf(() => new StoredTree(entries, reportUnreadable)))
  }
  const [parse, restore] = [median(times.parse), median(times.restore)]
  return {
    detail: `${restore.toFixed(0)} ms for ${entries.size} entries, against ${parse.toFixed(0)} ms`,
    ratio: restore / parse,
    what: 'opening the heavy state at a start, against parsing all of it',
  }
}

export const measure = async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'bench-'))
  const file = openSync(path.join(folder, 'storage'), 'a')
  try {
    return [await measureMessage(file), await measureReaction(file), await measureRestore()]
  } finally {
    closeSync(file)
    rmSync(folder, {recursive: true})
  }
}
