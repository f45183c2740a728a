import {Journal, treeList} from '../persistence/Journal.ts'
import {childOf, emptyBranch, InvalidValueError, isBranch, isValidKey, toStored} from './values.ts'
import type {Stored as StoredValue, Value} from './values.ts'

/** The type of a stored record: fields that are null in the app's type are absent. */
export type Stored<Value> = Value extends object
  ? {[Field in keyof Value]: Stored<Exclude<Value[Field], null>>}
  : Value

export type Path = readonly string[]

/** The Firebase Realtime Database has the same limit. */
const maxDepth = 32
const maxLength = maxDepth * 800

export function toPath(text: string): Path {
  if (text.length > maxLength) throw new InvalidValueError('This path is too long')
  const path = text.split('/').filter(Boolean)
  const invalid = path.find(key => !isValidKey(key))
  if (invalid !== undefined) throw new InvalidValueError(`Invalid path at "${invalid}"`)
  if (path.length > maxDepth) throw new InvalidValueError('This path is too deep')
  return path
}

/** A path with an empty segment, as from a missing id, would address the whole list instead of a record. */
const isComplete = (path: string) =>
  path !== '' && !path.startsWith('/') && !path.endsWith('/') && !path.includes('//')

export const startsWith = (path: Path, start: Path) =>
  start.length <= path.length && start.every((key, index) => key === path[index])

type ChangeListener = (paths: readonly Path[]) => void
export type Changes = readonly (readonly [Path, unknown])[]
/** Returns further changes to write. `writerId` is the user, if the app writes directly. */
type BeforeWriteHook = (changes: Changes, writerId?: string) => Readonly<Record<string, unknown>>

/**
 * A JSON tree in memory. `write` returns after all listeners were called and, if there is a data folder, the
 * changes are stored on disk. If storing fails, `write` throws and nothing has changed.
 */
export class Database {
  private readonly journal: Journal
  private root: Value = null
  /** A child of each list that `isEmpty` has checked, to find out quickly that it still isn't empty. */
  private readonly seenChildren = new WeakMap<object, string>()
  private readonly beforeWriteHooks = new Set<BeforeWriteHook>()
  private readonly listeners = new Set<ChangeListener>()

  constructor(journal = new Journal()) {
    this.journal = journal
  }

  /** Sets the stored data at the start, without calling listeners. */
  load(root: Value) {
    this.root = root
  }

  /** The changes that the hook returns are written in the same transaction. */
  addBeforeWriteHook(hook: BeforeWriteHook) {
    this.beforeWriteHooks.add(hook)
  }

  onChange(listener: ChangeListener) {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  /** Returns the stored object itself, not a copy: don't change it. */
  get(path: Path): Value {
    return path.reduce<Value>((value, key) => childOf(value, key), this.root)
  }

  /** Reads a value with its expected type. Returns null if the path lacks an id. */
  read<T = Value>(path: string): T | null {
    return isComplete(path) ? (this.get(toPath(path)) as T | null) : null
  }

  /** Returns 0 for other types, which the app may have written. */
  readNumber(path: string) {
    const value = this.get(toPath(path))
    return typeof value === 'number' ? value : 0
  }

  /** Writes all changes, keyed by path from the root, or none if one is invalid. */
  write(changes: Readonly<Record<string, unknown>>) {
    const incomplete = Object.keys(changes).find(path => !isComplete(path))
    if (incomplete !== undefined) throw new InvalidValueError(`An id is missing in "${incomplete}"`)
    this.apply(Object.entries(changes).map(([path, value]) => [toPath(path), value]))
  }

  apply(changes: Changes, writerId?: string) {
    this.journal.runTransaction(() => this.change(changes, writerId), writerId)
  }

  private change(changes: Changes, writerId?: string) {
    const now = Date.now()
    const added = [...this.beforeWriteHooks].flatMap(companion =>
      Object.entries(companion(changes, writerId)),
    )
    const all = [...changes, ...added.map(([path, value]) => [toPath(path), value] as const)]
    const writes = all.map(([path, raw]) => ({path, value: toStored(raw, this.get(path), now)}))
    for (const {path, value} of writes) this.put(path, value)
    this.removeEmpty(writes.filter(({value}) => value === null).map(({path}) => path.slice(0, -1)))
    const paths = writes.map(({path}) => path)
    for (const listener of this.listeners) listener(paths)
  }

  private put(path: Path, value: Value) {
    const key = path.at(-1)
    if (key === undefined) {
      this.setRoot(value, path)
      return
    }
    if (value === null) {
      const parent = this.get(path.slice(0, -1))
      if (isBranch(parent)) this.setChild(parent, key, undefined, path)
      return
    }
    let parent = isBranch(this.root) ? this.root : this.setRoot(emptyBranch())
    for (const step of path.slice(0, -1)) {
      const next = parent[step]
      parent = isBranch(next) ? next : this.setChild(parent, step, emptyBranch())
    }
    this.setChild(parent, key, value, path)
  }

  /** `path` is stored by the journal; parents that are created on the way need none. */
  private setRoot<New extends Value>(value: New, path?: Path) {
    const former = this.root
    this.journal.recordChange(() => (this.root = former), path && [treeList, ...path])
    this.root = value
    return value
  }

  private setChild<New extends StoredValue | undefined>(
    parent: {[key: string]: StoredValue},
    key: string,
    value: New,
    path?: Path,
  ) {
    const former = parent[key]
    const put = (child: StoredValue | undefined) => {
      if (child === undefined) delete parent[key]
      else parent[key] = child
    }
    this.journal.recordChange(() => put(former), path && [treeList, ...path])
    put(value)
    return value
  }

  /** Remembers one key per list, because listing all keys of a long list is slow. */
  private isEmpty(list: {[key: string]: StoredValue}) {
    const knownKey = this.seenChildren.get(list)
    if (knownKey !== undefined && list[knownKey] !== undefined) return false
    const last = Object.keys(list).at(-1)
    if (last !== undefined) this.seenChildren.set(list, last)
    return last === undefined
  }

  /** Removes lists that have become empty, and then their parents. */
  private removeEmpty(places: readonly Path[]) {
    const lists = new Map(places.map(path => [path.join('/'), path]))
    const empty = [...lists.values()].filter(path => {
      const list = this.get(path)
      return isBranch(list) && this.isEmpty(list)
    })
    if (empty.length === 0) return
    for (const path of empty) this.put(path, null)
    this.removeEmpty(empty.map(path => path.slice(0, -1)))
  }
}
