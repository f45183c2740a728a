import {closeSync, mkdtempSync, openSync, rmSync, writeSync} from 'node:fs'
import {tmpdir} from 'node:os'
import path from 'node:path'
import {combineReducers} from '@reduxjs/toolkit'
import {createMemoryStoreStorage} from '../packages/components/src/features/store/memoryStoreStorage.ts'
import {startStore} from '../packages/components/src/features/store/store.ts'
import {StoredTree} from '../packages/components/src/features/store/StoredTree.ts'
import type {StoreStorage} from '../packages/components/src/features/store/StoreStorage.ts'
import {createHeavyState, heavyReducers, messageArrived, threadIdOf} from './heavyUser.ts'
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
  const receive = async (id: number) => {
    store.dispatch(messageArrived({id, threadId: threadIdOf(id)}))
    await persistor.flush()
  }
  return {receive, written}
}

const measureMessage = async (file: number): Promise<Ratio> => {
  const lightStore = await startWith(createHeavyState(600), file)
  const heavyStore = await startWith(createHeavyState(), file)
  const times: {heavy: number[]; light: number[]} = {heavy: [], light: []}
  const warmUp = 400
  for (let count = 0; count < warmUp + 400; count++) {
    const light = await timeOf(() => lightStore.receive(100_000 + count))
    const heavy = await timeOf(() => heavyStore.receive(100_000 + count))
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
    return [await measureMessage(file), await measureRestore()]
  } finally {
    closeSync(file)
    rmSync(folder, {recursive: true})
  }
}
