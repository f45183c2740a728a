import {
  databaseClient,
  type DatabaseReference as ClientReference,
  type DataSnapshot,
  endAt,
  equalTo,
  limitToLast,
  onChildAdded,
  onChildChanged,
  onChildRemoved,
  onValue,
  orderByChild,
  push,
  type Query,
  query,
  readValue,
  ref,
  remove,
  set,
  startAt,
  update,
} from '../firebaseClients'
import {runWhenReleased, untilRequestsReleased} from '../deferredRequests'
import {FirebaseDatabaseError} from './FirebaseDatabaseError'

export type DatabaseEvent = 'child_added' | 'child_changed' | 'child_removed' | 'value'
type OrderedValue = boolean | number | string | null

/** A function, because Metro's inline requires load the SDK when it is first used, which takes long. */
const subscriberOf = (event: DatabaseEvent) =>
  ({
    child_added: onChildAdded,
    child_changed: onChildChanged,
    child_removed: onChildRemoved,
    value: onValue,
  })[event]

export class DatabaseSnapshot {
  private readonly snapshot: DataSnapshot

  constructor(snapshot: DataSnapshot) {
    this.snapshot = snapshot
  }

  /** The last segment of the path. */
  get key(): string | null {
    return this.snapshot.key
  }

  /** The stored value or null. The caller declares its type. */
  val<Value = unknown>(): Value | null {
    return this.snapshot.val()
  }
}

export class DatabaseQuery {
  private readonly buildTarget: () => Query
  private readonly detachers = new Set<() => void>()

  /** Takes a function, so that the SDK is loaded when data is first read or written. */
  constructor(buildTarget: () => Query) {
    this.buildTarget = buildTarget
  }

  orderByChild(field: string) {
    return new DatabaseQuery(() => query(this.buildTarget(), orderByChild(field)))
  }

  startAt(value: OrderedValue) {
    return new DatabaseQuery(() => query(this.buildTarget(), startAt(value)))
  }

  /** With a key, children with exactly this value are included only up to that key. */
  endAt(value: OrderedValue, key?: string) {
    return new DatabaseQuery(() => query(this.buildTarget(), endAt(value, key)))
  }

  equalTo(value: OrderedValue) {
    return new DatabaseQuery(() => query(this.buildTarget(), equalTo(value)))
  }

  limitToLast(count: number) {
    return new DatabaseQuery(() => query(this.buildTarget(), limitToLast(count)))
  }

  async once(_event: 'value'): Promise<DatabaseSnapshot> {
    await untilRequestsReleased()
    try {
      return new DatabaseSnapshot(await readValue(this.buildTarget()))
    } catch (error) {
      throw new FirebaseDatabaseError(error)
    }
  }

  on(
    event: DatabaseEvent,
    onData: (snapshot: DatabaseSnapshot) => void,
    onError?: (error: FirebaseDatabaseError) => void,
    {onlyOnce = false}: {onlyOnce?: boolean} = {},
  ) {
    let isAttached = true
    let unsubscribe: (() => void) | undefined
    const detach = () => {
      isAttached = false
      unsubscribe?.()
    }
    this.detachers.add(detach)
    // The client may still deliver queued events after it was detached.
    const handleData = (snapshot: DataSnapshot) => {
      if (!isAttached) return
      if (onlyOnce) {
        this.detachers.delete(detach)
        detach()
      }
      onData(new DatabaseSnapshot(snapshot))
    }
    const handleError = (error: Error) => {
      if (!isAttached) return
      isAttached = false
      this.detachers.delete(detach)
      onError?.(new FirebaseDatabaseError(error))
    }
    runWhenReleased(() => {
      if (!isAttached) return
      unsubscribe = subscriberOf(event)(this.buildTarget(), handleData, handleError)
      // The client delivers cached data synchronously, which may have detached this listener.
      if (!isAttached) unsubscribe()
    })
  }

  /** Detaches the listeners of this object; others on the same path continue. */
  off() {
    const detachers = [...this.detachers]
    this.detachers.clear()
    for (const detach of detachers) detach()
  }
}

/** Omits undefined fields, which the web SDK rejects. */
const withoutAbsent = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(item => withoutAbsent(item) ?? null)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value)
      .filter(([, child]) => child !== undefined)
      .map(([key, child]) => [key, withoutAbsent(child)]),
  )
}

const write = async (run: () => PromiseLike<unknown>): Promise<void> => {
  await untilRequestsReleased()
  try {
    await run()
  } catch (error) {
    throw new FirebaseDatabaseError(error)
  }
}

class DatabaseReference extends DatabaseQuery {
  private readonly buildReference: () => ClientReference

  constructor(buildReference: () => ClientReference) {
    super(buildReference)
    this.buildReference = buildReference
  }

  get key(): string | null {
    return this.buildReference().key
  }

  /** Null deletes the value. */
  set(value: unknown) {
    return write(() => set(this.buildReference(), withoutAbsent(value)))
  }

  /** On the root, the keys are full paths, all written atomically. */
  update(values: Record<string, unknown>) {
    return write(() => update(this.buildReference(), Object(withoutAbsent(values))))
  }

  remove() {
    return write(() => remove(this.buildReference()))
  }

  /** Creates a key that sorts after all existing children, without writing anything. */
  makeChildKey() {
    return push(this.buildReference()).key ?? ''
  }

  /** Adds a child that sorts after all existing ones. */
  async push(value: unknown): Promise<{key: string | null}> {
    let key: string | null = null
    await write(() => {
      const child = push(this.buildReference(), withoutAbsent(value))
      key = child.key
      return child
    })
    return {key}
  }
}

const database = {
  ref: (path?: string) => new DatabaseReference(() => ref(databaseClient(), path)),
}

/** Use `databasePath` for paths that contain ids. */
export const FirebaseDatabase = () => database
