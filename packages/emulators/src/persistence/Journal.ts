import {FunctionError} from '../FunctionError.ts'

/** A stored record: its list, and its id or path in it. */
export type Place = readonly [list: string, ...path: string[]]

/** The list of database records, which are identified by paths. */
export const treeList = 'tree'

/** Stores the current values of these records: all of them or, when it throws, none. */
type Persist = (places: readonly Place[]) => void

/** Storing has failed, and the request has changed nothing. */
export class NotPersistedError extends FunctionError {
  constructor() {
    super('unavailable', 'This can’t be stored at the moment')
  }
}

/**
 * Transactions over all stored data. Changes are persisted together or rolled back, and side effects, such as
 * messages to users, happen after the commit. Without a data folder, data is only in memory.
 */
export class Journal {
  readonly lists = new Map<string, Map<string, unknown>>()
  /** The user whose request the current transaction runs, if any. */
  userId?: string
  private persist: Persist | null = null
  private isInTransaction = false
  private hasChangedAnything = false
  private places: Place[] = []
  private undoSteps: (() => void)[] = []
  private afterCommitCallbacks: (() => void)[] = []

  /** Sets how changes are stored; null keeps them in memory only. */
  persistWith(persist: Persist | null) {
    this.persist = persist
  }

  /** Runs `work` as a transaction, which ends at its first `await`. Nested calls belong to the outer one. */
  runTransaction<Result>(work: () => Result, userId?: string): Result {
    if (this.isInTransaction) return work()
    this.isInTransaction = true
    this.userId = userId
    this.hasChangedAnything = false
    try {
      return work()
    } finally {
      // Also commits if `work` throws, so that changes such as counted wrong codes are stored.
      this.commit()
    }
  }

  /** Whether the current transaction has changed data or registered callbacks. */
  get hasChanges() {
    return this.hasChangedAnything
  }

  /** Registers a change and how to undo it. Changes without a place aren't persisted. */
  recordChange(undo: () => void, place?: Place) {
    this.hasChangedAnything = true
    if (!this.persist || !this.isInTransaction) return
    this.undoSteps.push(undo)
    if (place) this.places.push(place)
  }

  /** Runs a callback after the changes are stored. */
  afterCommit(callback: () => void) {
    this.hasChangedAnything = true
    if (this.isInTransaction) this.afterCommitCallbacks.push(callback)
    else callback()
  }

  private commit() {
    const {afterCommitCallbacks, places, undoSteps} = this
    this.places = []
    this.afterCommitCallbacks = []
    this.undoSteps = []
    try {
      if (places.length > 0) this.persist?.(places)
    } catch (error) {
      for (const undo of undoSteps.toReversed()) undo()
      throw error
    } finally {
      this.isInTransaction = false
      this.userId = undefined
    }
    for (const callback of afterCommitCallbacks) callback()
  }
}
