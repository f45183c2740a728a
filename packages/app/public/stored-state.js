// Reads what the app has stored, beside the page and from its very beginning: a heavy user's entries
// take longer to hand over than the whole first screen to draw. The same file is the worker that reads.
;(() => {
  // Some browsers keep nothing for private windows; the app then does without.
  if (typeof indexedDB === 'undefined') return

  const databaseName = 'root'
  const entriesStore = 'entries'

  const answerOf = request =>
    new Promise((resolve, reject) => {
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    })

  const encoder = new TextEncoder()

  /** The texts in one piece, and where each of them ends. */
  const pack = texts => {
    const room = new Uint8Array(3 * texts.reduce((sum, text) => sum + text.length, 0))
    let end = 0
    const ends = texts.map(text => (end += encoder.encodeInto(text, room.subarray(end)).written))
    return {bytes: room.slice(0, end), ends}
  }

  /** Some at a time: these are packed while the browser fetches the next. */
  const packAtOnce = 100

  const packEntries = async () => {
    const opening = indexedDB.open(databaseName, 1)
    opening.onupgradeneeded = () => void opening.result.createObjectStore(entriesStore)
    const database = await answerOf(opening)
    const entries = database.transaction(entriesStore, 'readonly').objectStore(entriesStore)
    const keys = await answerOf(entries.getAllKeys())
    const reading = []
    for (let start = 0; start < keys.length; start += packAtOnce) {
      const some = keys.slice(start, start + packAtOnce)
      const texts = answerOf(entries.getAll(IDBKeyRange.bound(some[0], some.at(-1))))
      reading.push(texts.then(found => ({keys: some.map(String), ...pack(found.map(String))})))
    }
    const packs = await Promise.all(reading)
    database.close()
    return packs
  }

  if (typeof document === 'undefined') {
    packEntries().then(
      packs => {
        const texts = packs.map(({bytes}) => bytes.buffer)
        postMessage(packs, texts)
      },
      error => postMessage({error: String(error)}),
    )
    return
  }

  const address = document.currentScript.src
  const readBeside = () =>
    new Promise((resolve, reject) => {
      const worker = new Worker(address)
      worker.onerror = () => reject(new Error('The worker could not run'))
      worker.onmessage = ({data}) => {
        worker.terminate()
        resolve(data)
      }
    })

  const read = async () => {
    // A page may forbid workers; the entries are then read here.
    const answer = await readBeside().catch(packEntries)
    if (answer.error) throw new Error(answer.error)
    return answer
  }

  let first = read()
  first.catch(() => undefined)
  globalThis.storedState = {
    databaseName,
    entriesStore,
    read: () => {
      const reading = first ?? read()
      first = undefined
      return reading
    },
  }
})()
