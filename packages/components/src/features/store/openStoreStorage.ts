import {createMemoryStoreStorage} from './memoryStoreStorage'
import type {StoreStorage} from './StoreStorage'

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
  let database: IDBDatabase | undefined

  const open = async () => {
    const request = indexedDB.open('root', 1)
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
      const transaction = (database ?? (await open())).transaction(entriesStore, 'readonly')
      const entries = transaction.objectStore(entriesStore)
      const [keys, texts] = await Promise.all([
        answerOf(entries.getAllKeys()),
        answerOf<unknown[]>(entries.getAll()),
      ])
      return new Map(keys.map((key, index) => [String(key), String(texts[index])]))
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
  typeof indexedDB === 'undefined' ? createMemoryStoreStorage() : openDatabaseStorage()
