import {Journal, treeList} from '../persistence/Journal.ts'
import {childOf, emptyBranch, InvalidValueError, isBranch, isValidKey, toStored} from './values.ts'
import type {Stored as StoredValue, Value} from './values.ts'

/** A record as it lies here: what is null for the app is absent. */
export type Stored<Value> = Value extends object
  ? {[Field in keyof Value]: Stored<Exclude<Value[Field], null>>}
  : Value

export type Path = readonly string[]

/** As many keys as the real database takes below one another. */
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

/** Without its id, the path of one record would be that of the whole list. */
const isComplete = (path: string) => path.split('/').every(Boolean)

export const startsWith = (path: Path, start: Path) =>
  start.length <= path.length && start.every((key, index) => key === path[index])

type ChangeListener = (paths: readonly Path[]) => void
export type Changes = readonly (readonly [Path, unknown])[]
/** Told of changes before they happen and, where the app makes them, by whom; answers what belongs to them. */
type BeforeWriteHook = (changes: Changes, writerId?: string) => Readonly<Record<string, unknown>>

/**
 * One JSON tree in memory. Whoever writes, every listener hears of it before `write` returns. What is
 * kept between two runs is on the disk by then, too: where it can't be, `write` throws and has changed
 * nothing.
 */
export class Database {
  private readonly journal: Journal
  private root: Value = null
  /** One child of each list that others were taken from. */
  private readonly seenChildren = new WeakMap<object, string>()
  private readonly beforeWriteHooks = new Set<BeforeWriteHook>()
  private readonly listeners = new Set<ChangeListener>()

  constructor(journal = new Journal()) {
    this.journal = journal
  }

  /** Puts in what an earlier run has kept; nobody listens yet. */
  load(root: Value) {
    this.root = root
  }

  /** What it answers is written in the same step: nobody ever sees one without the other. */
  addBeforeWriteHook(companion: BeforeWriteHook) {
    this.beforeWriteHooks.add(companion)
  }

  onChange(listener: ChangeListener) {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  /** The stored value itself: read it, never change it. */
  get(path: Path): Value {
    return path.reduce<Value>((value, key) => childOf(value, key), this.root)
  }

  /** For functions, which know what record stands at a path. Where an id is missing, none does. */
  read<T = Value>(path: string): T | null {
    return isComplete(path) ? (this.get(toPath(path)) as T | null) : null
  }

  /** Where the app writes freely, something else may stand; it counts as zero. */
  readNumber(path: string) {
    const value = this.get(toPath(path))
    return typeof value === 'number' ? value : 0
  }

  /** Keys are paths from the root; all of them change in one step or, if one is invalid, none. */
  write(changes: Readonly<Record<string, unknown>>) {
    const unclear = Object.keys(changes).find(path => !isComplete(path))
    if (unclear !== undefined) throw new InvalidValueError(`An id is missing in "${unclear}"`)
    this.apply(Object.entries(changes).map(([path, value]) => [toPath(path), value]))
  }

  apply(changes: Changes, writerId?: string) {
    this.journal.runTransaction(() => this.change(changes, writerId))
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

  /** The path tells what was written; branches on the way to it need none. */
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

  /** Looking through all keys of a long list takes as long as many writes. */
  private isEmpty(list: {[key: string]: StoredValue}) {
    const seen = this.seenChildren.get(list)
    if (seen !== undefined && list[seen] !== undefined) return false
    const last = Object.keys(list).at(-1)
    if (last !== undefined) this.seenChildren.set(list, last)
    return last === undefined
  }

  /** Looks at each list once, however many of its entries have gone. */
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
