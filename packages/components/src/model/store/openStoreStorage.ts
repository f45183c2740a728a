import {createMemoryStoreStorage} from './memoryStoreStorage'
import type {StoredEntry, StoreStorage} from './StoreStorage'

/** Some entries: their texts in one piece, and where each of them ends. */
type EntryPack = {bytes: Uint8Array; ends: number[]; keys: string[]}

/** What the page's head begins to read before the app's script has even arrived. */
type StoredState = {
  databaseName: string
  entriesStore: string
  /** All entries of the stored state. */
  read: () => Promise<EntryPack[]>
}

declare global {
  var storedState: StoredState | undefined
}

const answerOf = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const endOf = (transaction: IDBTransaction) =>
  new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve()
    transaction.onabort = () => reject(transaction.error)
  })

/** A browser's local storage ends at 5 MB, a third of what a busy member's chats take. */
const openDatabaseStorage = ({databaseName, entriesStore, read}: StoredState): StoreStorage => {
  let database: IDBDatabase | undefined

  const open = async () => {
    const request = indexedDB.open(databaseName, 1)
    request.onupgradeneeded = () => void request.result.createObjectStore(entriesStore)
    const opened = await answerOf(request)
    // The browser may close it, as when the person clears the site's data; the next use reopens it.
    opened.onclose = () => (database = undefined)
    return (database = opened)
  }

  const change = (from: IDBDatabase, apply: (entries: IDBObjectStore) => void) => {
    const transaction = from.transaction(entriesStore, 'readwrite')
    const end = endOf(transaction)
    apply(transaction.objectStore(entriesStore))
    // Without this a page that closes now takes the transaction along.
    transaction.commit()
    return end
  }

  return {
    clear: async () => change(database ?? (await open()), entries => entries.clear()),
    readAll: async () => {
      const packs = await read()
      const decoder = new TextDecoder()
      return packs.flatMap(({bytes, ends, keys}) =>
        keys.map((key, index): StoredEntry => [
          key,
          () => decoder.decode(bytes.subarray(ends[index - 1] ?? 0, ends[index])),
        ]),
      )
    },
    write: async changes =>
      change(database ?? (await open()), entries => {
        for (const [key, text] of changes) {
          if (text === null) entries.delete(key)
          else entries.put(text, key)
        }
      }),
  }
}

export const openStoreStorage = (): StoreStorage =>
  globalThis.storedState ? openDatabaseStorage(globalThis.storedState) : createMemoryStoreStorage()
