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
} from './firebaseClients'
import {FirebaseDatabaseError} from './FirebaseDatabaseError'

export type DatabaseEvent = 'child_added' | 'child_changed' | 'child_removed' | 'value'
type OrderedValue = boolean | number | string | null

const subscribe = {
  child_added: onChildAdded,
  child_changed: onChildChanged,
  child_removed: onChildRemoved,
  value: onValue,
}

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
  private readonly target: Query
  private readonly detachers = new Set<() => void>()

  constructor(target: Query) {
    this.target = target
  }

  orderByChild(field: string) {
    return new DatabaseQuery(query(this.target, orderByChild(field)))
  }

  startAt(value: OrderedValue) {
    return new DatabaseQuery(query(this.target, startAt(value)))
  }

  endAt(value: OrderedValue) {
    return new DatabaseQuery(query(this.target, endAt(value)))
  }

  equalTo(value: OrderedValue) {
    return new DatabaseQuery(query(this.target, equalTo(value)))
  }

  limitToLast(count: number) {
    return new DatabaseQuery(query(this.target, limitToLast(count)))
  }

  async once(_event: 'value'): Promise<DatabaseSnapshot> {
    try {
      return new DatabaseSnapshot(await readValue(this.target))
    } catch (error) {
      throw new FirebaseDatabaseError(error)
    }
  }

  on(
    event: DatabaseEvent,
    onData: (snapshot: DatabaseSnapshot) => void,
    onError?: (error: FirebaseDatabaseError) => void,
  ) {
    let isAttached = true
    // The client may still deliver what it had queued when the callback was detached.
    const unsubscribe = subscribe[event](
      this.target,
      (snapshot: DataSnapshot) => {
        if (isAttached) onData(new DatabaseSnapshot(snapshot))
      },
      (error: Error) => {
        if (!isAttached) return
        isAttached = false
        this.detachers.delete(detach)
        onError?.(new FirebaseDatabaseError(error))
      },
    )
    const detach = () => {
      isAttached = false
      unsubscribe()
    }
    this.detachers.add(detach)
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
  try {
    await run()
  } catch (error) {
    throw new FirebaseDatabaseError(error)
  }
}

export class DatabaseReference extends DatabaseQuery {
  private readonly reference: ClientReference

  constructor(reference: ClientReference) {
    super(reference)
    this.reference = reference
  }

  get key(): string | null {
    return this.reference.key
  }

  /** Null removes what is stored. */
  set(value: unknown) {
    return write(() => set(this.reference, withoutAbsent(value)))
  }

  /** On the root the keys are whole paths, all written at once. */
  update(values: Record<string, unknown>) {
    return write(() => update(this.reference, Object(withoutAbsent(values))))
  }

  remove() {
    return write(() => remove(this.reference))
  }

  /** Adds a child under a new key that sorts after all earlier ones. */
  async push(value: unknown): Promise<{key: string | null}> {
    let key: string | null = null
    await write(() => {
      const child = push(this.reference, withoutAbsent(value))
      key = child.key
      return child
    })
    return {key}
  }
}

const database = {
  ref: (path?: string) => new DatabaseReference(ref(databaseClient(), path)),
}

/** Paths that hold ids are built with `databasePath`. */
export const FirebaseDatabase = () => database
