/** All entries of the stored state: the texts in one piece, and where each of them ends. */
type PackedEntries = {bytes: Uint8Array; ends: number[]; keys: string[]}
type Answer = PackedEntries | {error: string}

/** Runs in the worker, to which it is sent as text: it can use nothing that stands outside of it. */
const packEntries = (
  database: string,
  store: string,
  answer: (packed: Answer, transfer: Transferable[]) => void,
) => {
  const fail = (event: Event) => {
    answer({error: String((event.target as IDBRequest | null)?.error)}, [])
  }
  const opening = indexedDB.open(database, 1)
  opening.onupgradeneeded = () => void opening.result.createObjectStore(store)
  opening.onerror = fail
  opening.onsuccess = () => {
    const entries = opening.result.transaction(store, 'readonly').objectStore(store)
    const reading = {keys: entries.getAllKeys(), texts: entries.getAll()}
    reading.keys.onerror = fail
    reading.texts.onerror = fail
    reading.texts.onsuccess = () => {
      const encoder = new TextEncoder()
      const parts = reading.texts.result.map(text => encoder.encode(String(text)))
      const ends: number[] = []
      let end = 0
      for (const part of parts) ends.push((end += part.length))
      const bytes = new Uint8Array(end)
      parts.forEach((part, index) => bytes.set(part, ends[index]! - part.length))
      opening.result.close()
      answer({bytes, ends, keys: reading.keys.result.map(String)}, [bytes.buffer])
    }
  }
}

const readBeside = async (database: string, store: string) => {
  const names = JSON.stringify([database, store]).slice(1, -1)
  const source = `(${packEntries})(${names}, (packed, transfer) => postMessage(packed, transfer))`
  const address = URL.createObjectURL(new Blob([source], {type: 'text/javascript'}))
  let worker: Worker | undefined
  try {
    return await new Promise<Answer>((resolve, reject) => {
      worker = new Worker(address)
      worker.onerror = () => reject(new Error('The worker could not run'))
      worker.onmessage = ({data}: MessageEvent<Answer>) => resolve(data)
    })
  } finally {
    worker?.terminate()
    URL.revokeObjectURL(address)
  }
}

/**
 * Reads beside the page, which meanwhile gets the first screen ready: a heavy user's entries take
 * longer to hand over than the whole screen to draw.
 */
export const readInWorker = async (database: string, store: string): Promise<PackedEntries> => {
  const answer = await readBeside(database, store).catch(
    // A page may forbid workers; the entries are then read here.
    () => new Promise<Answer>(resolve => packEntries(database, store, resolve)),
  )
  if ('error' in answer) throw new Error(answer.error)
  return answer
}
