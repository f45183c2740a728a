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

/** Asked for at each use, as the client takes long to load. */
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

  /** The last word of the path. */
  get key(): string | null {
    return this.snapshot.key
  }

  /** What is stored, null for nothing. The area that reads it says what it is. */
  val<Value = unknown>(): Value | null {
    return this.snapshot.val()
  }
}

export class DatabaseQuery {
  private readonly buildTarget: () => Query
  private readonly detachers = new Set<() => void>()

  /** The client takes long to load: it is asked when something is read or written. */
  constructor(buildTarget: () => Query) {
    this.buildTarget = buildTarget
  }

  orderByChild(field: string) {
    return new DatabaseQuery(() => query(this.buildTarget(), orderByChild(field)))
  }

  startAt(value: OrderedValue) {
    return new DatabaseQuery(() => query(this.buildTarget(), startAt(value)))
  }

  /** With a key, of the children with just this value only those up to it. */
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
    // The client may still deliver what it had queued when the callback was detached.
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
      // What the client holds already was delivered at once, and may have ended it.
      if (!isAttached) unsubscribe()
    })
  }

  /** Detaches what was attached through this object; others on the same path go on. */
  off() {
    const detachers = [...this.detachers]
    this.detachers.clear()
    for (const detach of detachers) detach()
  }
}

/** An absent field is left out on every platform: the browser's client would refuse the record. */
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

  /** Null removes what is stored. */
  set(value: unknown) {
    return write(() => set(this.buildReference(), withoutAbsent(value)))
  }

  /** On the root the keys are whole paths, all written at once. */
  update(values: Record<string, unknown>) {
    return write(() => update(this.buildReference(), Object(withoutAbsent(values))))
  }

  remove() {
    return write(() => remove(this.buildReference()))
  }

  /** A key for a new child that sorts after all earlier ones; nothing is stored yet. */
  makeChildKey() {
    return push(this.buildReference()).key ?? ''
  }

  /** Adds a child under a new key that sorts after all earlier ones. */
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

/** Paths that hold ids are built with `databasePath`. */
export const FirebaseDatabase = () => database
