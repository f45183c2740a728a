import {createMemoryStoreStorage} from './memoryStoreStorage'
import type {StoredEntry, StoreStorage} from './StoreStorage'

const entriesStore = 'entries'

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
const openDatabaseStorage = (): StoreStorage => {
  let opened: IDBDatabase | undefined

  const open = async () => {
    const request = indexedDB.open('root', 1)
    request.onupgradeneeded = () => void request.result.createObjectStore(entriesStore)
    const database = await answerOf(request)
    // The browser may close it, as when the person clears the site's data; the next use reopens it.
    database.onclose = () => (opened = undefined)
    return (opened = database)
  }

  const change = (database: IDBDatabase, apply: (entries: IDBObjectStore) => void) => {
    const transaction = database.transaction(entriesStore, 'readwrite')
    const end = endOf(transaction)
    apply(transaction.objectStore(entriesStore))
    // Without this a page that closes now takes the transaction along.
    transaction.commit()
    return end
  }

  return {
    clear: async () => change(opened ?? (await open()), entries => entries.clear()),
    readAll: async () => {
      const database = opened ?? (await open())
      const entries = database.transaction(entriesStore).objectStore(entriesStore)
      const [keys, texts] = await Promise.all([
        answerOf(entries.getAllKeys()),
        answerOf<string[]>(entries.getAll()),
      ])
      return keys.map((key, index): StoredEntry => [String(key), texts[index] ?? ''])
    },
    // An open database takes the changes at once: the page may be about to close.
    write: async changes =>
      change(opened ?? (await open()), entries => {
        for (const [key, text] of changes) {
          if (text === null) entries.delete(key)
          else entries.put(text, key)
        }
      }),
  }
}

/** Some browsers keep nothing for private windows; the app then does without. */
export const openStoreStorage = (): StoreStorage =>
  typeof indexedDB === 'undefined' ? createMemoryStoreStorage() : openDatabaseStorage()
