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

  /** All entries: the texts in one piece, and where each of them ends. */
  const packEntries = async () => {
    const opening = indexedDB.open(databaseName, 1)
    opening.onupgradeneeded = () => void opening.result.createObjectStore(entriesStore)
    const database = await answerOf(opening)
    const entries = database.transaction(entriesStore, 'readonly').objectStore(entriesStore)
    const reading = [answerOf(entries.getAllKeys()), answerOf(entries.getAll())]
    const [keys, texts] = await Promise.all(reading)
    database.close()
    const encoder = new TextEncoder()
    const parts = texts.map(text => encoder.encode(String(text)))
    const ends = []
    let end = 0
    for (const part of parts) ends.push((end += part.length))
    const bytes = new Uint8Array(end)
    parts.forEach((part, index) => bytes.set(part, ends[index] - part.length))
    return {bytes, ends, keys: keys.map(String)}
  }

  if (typeof document === 'undefined') {
    packEntries().then(
      packed => postMessage(packed, [packed.bytes.buffer]),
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
