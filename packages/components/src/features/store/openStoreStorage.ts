import {createMemoryStoreStorage} from './memoryStoreStorage'
import {readInWorker} from './readInWorker'
import type {StoreStorage} from './StoreStorage'

const databaseName = 'root'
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
  // Begun before it is asked for: the app gets ready meanwhile.
  let firstRead: ReturnType<typeof readInWorker> | undefined = readInWorker(
    databaseName,
    entriesStore,
  )
  firstRead.catch(() => undefined)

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
      const reading = firstRead ?? readInWorker(databaseName, entriesStore)
      firstRead = undefined
      const {bytes, ends, keys} = await reading
      const decoder = new TextDecoder()
      return new Map(
        keys.map((key, index) => [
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
  typeof indexedDB === 'undefined' ? createMemoryStoreStorage() : openDatabaseStorage()
