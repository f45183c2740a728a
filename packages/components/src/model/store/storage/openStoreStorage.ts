import {createMemoryStoreStorage} from './memoryStoreStorage'
import type {StoredEntry, StoreStorage} from './StoreStorage'
import {trackTabs} from './trackTabs'

const entriesStore = 'entries'

const waitForRequest = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const waitForTransaction = (transaction: IDBTransaction) =>
  new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve()
    transaction.onabort = () => reject(transaction.error)
  })

/**
 * Uses IndexedDB: `localStorage` is limited to 5 MB, and a busy member's chats need three times as
 * much.
 */
const openDatabaseStorage = (): StoreStorage => {
  let opened: IDBDatabase | undefined

  const open = async () => {
    const request = indexedDB.open('root', 1)
    request.onupgradeneeded = () => void request.result.createObjectStore(entriesStore)
    const database = await waitForRequest(request)
    // The browser may close the database, such as when the user clears the site's data. The next
    // use reopens it.
    database.onclose = () => (opened = undefined)
    return (opened = database)
  }

  const change = (database: IDBDatabase, apply: (entries: IDBObjectStore) => void) => {
    const transaction = database.transaction(entriesStore, 'readwrite')
    const end = waitForTransaction(transaction)
    apply(transaction.objectStore(entriesStore))
    // Without an explicit commit, the transaction is lost if the page closes now.
    transaction.commit()
    return end
  }

  return {
    clear: async () => change(opened ?? (await open()), entries => entries.clear()),
    readAll: async () => {
      const database = opened ?? (await open())
      const entries = database.transaction(entriesStore).objectStore(entriesStore)
      const [keys, texts] = await Promise.all([
        waitForRequest(entries.getAllKeys()),
        waitForRequest<string[]>(entries.getAll()),
      ])
      return keys.map((key, index): StoredEntry => [String(key), texts[index] ?? ''])
    },
    // Writes without waiting if the database is open: the page may be about to close.
    write: async changes =>
      change(opened ?? (await open()), entries => {
        for (const [key, text] of changes) {
          if (text === null) entries.delete(key)
          else entries.put(text, key)
        }
      }),
  }
}

/**
 * Some browsers have no IndexedDB in private windows. The state then lasts until the page closes.
 */
export const openStoreStorage = (): StoreStorage =>
  typeof indexedDB === 'undefined' ? createMemoryStoreStorage() : trackTabs(openDatabaseStorage())
