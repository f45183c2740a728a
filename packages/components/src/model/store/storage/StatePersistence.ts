import {omit} from 'es-toolkit/object/omit'
import {StoredTree} from './StoredTree'
import type {StoreStorage} from './StoreStorage'

type State = Record<string, unknown>

export type LogError = (
  message: string,
  data: Record<string, number | string | readonly string[]>,
) => void

type PersistenceOptions = {
  /** Names of slices, or of their fields, as in 'ui.storeError'. */
  leaveOut: readonly string[]
  logError: LogError
  /** Fields that aren't restored if the stored state mixes those of several browser tabs. */
  resumePoints?: readonly string[]
  storage: StoreStorage
}

/** Short enough to lose little in a crash, long enough to write a burst of actions at once. */
const writeDelay = 100

/** Persists the state on the device, writing only the parts that changed. */
export class StatePersistence {
  private readonly options: PersistenceOptions
  private isFailing = false
  private lastWriteOf = new Map<string, number>()
  private state: State | undefined
  private timer: ReturnType<typeof setTimeout> | undefined
  private tree: StoredTree | undefined
  private readonly unreadable: {isEntry: boolean; path: string}[] = []
  private unsaved = new Map<string, string | null>()
  private writeCount = 0

  constructor(options: PersistenceOptions) {
    this.options = options
  }

  /** Reads the stored slices. Nothing is written before. */
  async restore(): Promise<State> {
    const entries = await this.readEntries()
    const tree = new StoredTree(entries, (path, isEntry) => this.recordUnreadable(path, isEntry))
    this.tree = tree
    const {leaveOut, resumePoints = [], storage} = this.options
    // An older version of the app may have stored fields that are now left out.
    return this.omitLeftOut(
      tree.value,
      storage.isMixed?.() ? [...leaveOut, ...resumePoints] : leaveOut,
    )
  }

  stateChanged(state: State): void {
    if (state === this.state) return
    this.state = state
    this.timer ??= setTimeout(() => this.flush(), writeDelay)
  }

  /** Passes all changes to the storage before it returns. */
  async flush(): Promise<void> {
    clearTimeout(this.timer)
    this.timer = undefined
    if (!this.tree || !this.state) return
    const changes = new Map([...this.unsaved, ...this.tree.update(this.omitLeftOut(this.state))])
    this.unsaved = new Map()
    if (changes.size) await this.write(changes)
  }

  private omitLeftOut(state: State, leaveOut = this.options.leaveOut): State {
    const kept = {...state}
    for (const name of leaveOut) {
      const [slice = '', field] = name.split('.')
      if (field) kept[slice] = omit(Object(kept[slice]), [field])
      else delete kept[slice]
    }
    return kept
  }

  /**
   * Logged together, in a microtask: values are read lazily, possibly inside a reducer, where
   * logging isn't allowed.
   */
  private recordUnreadable(path: string, isEntry: boolean) {
    if (!this.unreadable.length) queueMicrotask(() => this.reportUnreadable())
    this.unreadable.push({isEntry, path})
  }

  private reportUnreadable() {
    const unreadable = this.unreadable.splice(0)
    const report = (message: string, isEntry: boolean) => {
      const paths = unreadable.filter(found => found.isEntry === isEntry).map(({path}) => path)
      if (!paths.length) return
      this.options.logError(message, {count: paths.length, places: paths.slice(0, 10)})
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
      // Retried with the next change, unless a later write has replaced the entry.
      for (const [key, text] of changes) {
        if (this.lastWriteOf.get(key) === write) this.unsaved.set(key, text)
      }
      // If the device is full, every write fails: log it only once.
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
      // New entries must not mix with the old ones that could not be read.
      await storage.clear().catch(error => {
        logError('The stored state could not be cleared', {error: String(error)})
      })
      return []
    }
  }
}
