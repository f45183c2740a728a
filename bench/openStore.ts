import type {Reducer} from '@reduxjs/toolkit'
import {createMemoryStoreStorage} from '../packages/components/src/model/store/storage/memoryStoreStorage.ts'
import {StoredTree} from '../packages/components/src/model/store/storage/StoredTree.ts'
import {startStore} from '../packages/components/src/model/store/store.ts'

export const reportUnreadable = (place: string) => console.log('unreadable:', place)

/** The device storage after the app was closed in this state. */
export const entriesOf = (state: Record<string, unknown>) => {
  const entries = new Map<string, string>()
  for (const [key, text] of new StoredTree([], reportUnreadable).update(state)) {
    if (text !== null) entries.set(key, text)
  }
  return entries
}

type Device = {
  entries?: Map<string, string>
  /** Receives everything that the store writes to device storage. */
  onWrite?: (text: string) => void
  persistBlacklist?: string[]
}

/** Creates the app's store and waits until it has restored the state from device storage. */
export const openStore = async <State extends object>(
  reducer: Reducer<State>,
  {entries, onWrite, persistBlacklist = []}: Device = {},
) => {
  const storage = createMemoryStoreStorage(entries)
  const {persistor, store} = startStore({
    logError: message => console.log(message),
    persistBlacklist,
    reducer,
    storage: {
      ...storage,
      write: async changes => {
        for (const [key, text] of changes) onWrite?.(`${key}${text ?? ''}`)
        await storage.write(changes)
      },
    },
  })
  await new Promise<void>(resolve => persistor.subscribe(resolve))
  return {dispatch: store.dispatch, flush: persistor.flush, getState: store.getState}
}
