import {closeSync, mkdtempSync, openSync, rmSync, writeSync} from 'node:fs'
import {tmpdir} from 'node:os'
import path from 'node:path'
import {combineReducers} from '@reduxjs/toolkit'
import {ACTION_REACTIONS_UPDATED} from '../packages/components/src/model/chat/reactions/reactionsActions.ts'
import {StoredTree} from '../packages/components/src/model/store/storage/StoredTree.ts'
import {createHeavyState, heavyReducers, messageArrived} from './heavyUser.ts'
import {entriesOf, openStore, reportUnreadable} from './openStore.ts'
import {compareInTurns, type Ratio} from './ratio.ts'

/** Opens a store that appends each change to a file, like the key-value storage on phones. */
const startWith = async (state: ReturnType<typeof createHeavyState>, file: number) => {
  const written = {characters: 0}
  const store = await openStore(combineReducers(heavyReducers(createHeavyState(0))), {
    entries: entriesOf(state),
    onWrite: text => {
      writeSync(file, text)
      written.characters += text.length
    },
  })
  return {...store, written}
}

const measureMessage = async (file: number): Promise<Ratio> => {
  const lightStore = await startWith(createHeavyState(600), file)
  const heavyStore = await startWith(createHeavyState(), file)
  const receiveIn =
    ({dispatch, flush}: typeof heavyStore) =>
    async (turn: number) => {
      dispatch(messageArrived(100_000 + turn))
      await flush()
    }
  const [turns, warmUp] = [400, 400]
  const {detail, ratio} = await compareInTurns(receiveIn(heavyStore), receiveIn(lightStore), {
    turns,
    warmUp,
  })
  const kilobytes = heavyStore.written.characters / (turns + warmUp) / 1000
  return {
    atMost: 1.5,
    detail: `${detail}, and ${kilobytes.toFixed(1)} kB written`,
    ratio,
    label: 'Storing a new message with 60,000 stored messages, compared to 600',
  }
}

/** The number of messages that the app stores per conversation. */
const messagesReactedTo = 100

const reaction = (id: number) => ({
  createdAt: 1_790_000_000_000 + id,
  entityId: `message-${id % messagesReactedTo}`,
  entityType: 'message',
  symbol: '🔥',
  userId: `user-${id}`,
})

/** A conversation with `storedCount` reactions. The returned function adds another one. */
const startReacting = async (storedCount: number, file: number) => {
  const threadId = 'chat'
  const {dispatch, flush} = await startWith(createHeavyState(600), file)
  const react = async (from: number, count: number) => {
    const ids = Array.from({length: count}, (_, index) => from + index)
    const reactions = Object.fromEntries(ids.map(id => [`reaction-${id}`, reaction(id)]))
    dispatch(ACTION_REACTIONS_UPDATED({reactions, threadId}))
    await flush()
  }
  await react(0, storedCount)
  return (turn: number) => react(10_000 + turn, 1)
}

const measureReaction = async (file: number): Promise<Ratio> => {
  const reactInQuiet = await startReacting(45, file)
  const reactInBusy = await startReacting(4_500, file)
  return {
    ...(await compareInTurns(reactInBusy, reactInQuiet, {turns: 300, warmUp: 300})),
    atMost: 2,
    label: 'Storing a new reaction in a conversation with 4,500, compared to 45',
  }
}

const measureRestore = async (): Promise<Ratio> => {
  const state = createHeavyState()
  const entries = entriesOf(state)
  const text = JSON.stringify(state)
  const restore = () => new StoredTree(entries, reportUnreadable)
  return {
    ...(await compareInTurns(restore, () => JSON.parse(text), {turns: 9})),
    label: 'Restoring a large state at start-up, compared to parsing it as JSON',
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
