import {omit} from 'es-toolkit/object/omit'
import {StoredTree} from './StoredTree'
import type {StoreStorage} from './StoreStorage'

type State = Record<string, unknown>

export type LogError = (
  message: string,
  data: Record<string, number | string | readonly string[]>,
) => void

type PersistenceOptions = {
  /** Names of slices, or of fields in them as in 'ui.storeError'. */
  leaveOut: readonly string[]
  logError: LogError
  storage: StoreStorage
}

/** Bounds what a crash can lose, while a burst of actions costs one write. */
const writeDelay = 100

/** Keeps the state on the device, writing what changed where it changed. */
export class StatePersistence {
  private readonly options: PersistenceOptions
  private isFailing = false
  private lastWriteOf = new Map<string, number>()
  private state: State | undefined
  private timer: ReturnType<typeof setTimeout> | undefined
  private tree: StoredTree | undefined
  private readonly unreadable: {isEntry: boolean; place: string}[] = []
  private unsaved = new Map<string, string | null>()
  private writeCount = 0

  constructor(options: PersistenceOptions) {
    this.options = options
  }

  /** The stored slices; nothing is written before they have been read. */
  async restore(): Promise<State> {
    const entries = await this.readEntries()
    const tree = new StoredTree(entries, (place, isEntry) => this.noteUnreadable(place, isEntry))
    this.tree = tree
    // An earlier version of the app may have kept more.
    return this.withoutLeftOut(tree.value)
  }

  stateChanged(state: State): void {
    if (state === this.state) return
    this.state = state
    this.timer ??= setTimeout(() => this.flush(), writeDelay)
  }

  /** Hands everything that changed to the device before it returns. */
  async flush(): Promise<void> {
    clearTimeout(this.timer)
    this.timer = undefined
    if (!this.tree || !this.state) return
    const changes = new Map([...this.unsaved, ...this.tree.update(this.withoutLeftOut(this.state))])
    this.unsaved = new Map()
    if (changes.size) await this.write(changes)
  }

  private withoutLeftOut(state: State): State {
    const kept = {...state}
    for (const place of this.options.leaveOut) {
      const [slice = '', field] = place.split('.')
      if (field) kept[slice] = omit(Object(kept[slice]), [field])
      else delete kept[slice]
    }
    return kept
  }

  /** Told together and later: a reducer may have come upon them, in which nobody can log. */
  private noteUnreadable(place: string, isEntry: boolean) {
    if (!this.unreadable.length) queueMicrotask(() => this.reportUnreadable())
    this.unreadable.push({isEntry, place})
  }

  private reportUnreadable() {
    const unreadable = this.unreadable.splice(0)
    const report = (message: string, isEntry: boolean) => {
      const places = unreadable.filter(found => found.isEntry === isEntry).map(({place}) => place)
      if (!places.length) return
      this.options.logError(message, {count: places.length, places: places.slice(0, 10)})
    }
    report('Unreadable entries of the stored state were dropped', true)
    report('A part of the state cannot be stored', false)
  }

  private async write(changes: Map<string, string | null>) {
    const write = ++this.writeCount
    for (const key of changes.keys()) this.lastWriteOf.set(key, write)
    try {
      await this.options.storage.write(changes)
      this.isFailing = false
    } catch (error) {
      // They go along with the next change, unless a later write has overtaken them.
      for (const [key, text] of changes) {
        if (this.lastWriteOf.get(key) === write) this.unsaved.set(key, text)
      }
      // A full device fails at every change: once says it.
      if (!this.isFailing) {
        this.options.logError('The state could not be stored', {
          entries: changes.size,
          error: String(error),
        })
      }
      this.isFailing = true
    }
  }

  private async readEntries() {
    const {logError, storage} = this.options
    try {
      return await storage.readAll()
    } catch (error) {
      logError('The stored state could not be read', {error: String(error)})
    }
    try {
      return await storage.readAll()
    } catch {
      // What is written from here on must not mix with what could not be read.
      await storage.clear().catch(error => {
        logError('The stored state could not be cleared', {error: String(error)})
      })
      return []
    }
  }
}
