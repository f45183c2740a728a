import {FunctionError} from '../FunctionError.ts'

/** The name of a list, and an id or a path in it. */
export type Place = readonly [list: string, ...path: string[]]

/** The list that is the database's tree; its records have paths. */
export const treeList = 'tree'

/** Writes down what stands at these places by now: all of it or, when it throws, nothing. */
type Persist = (places: readonly Place[]) => void

/** Nothing of what was asked for has happened. */
export class NotPersistedError extends FunctionError {
  constructor() {
    super('unavailable', 'This can’t be stored at the moment')
  }
}

/**
 * What changes in one go is kept whole, or undone; only then does anybody hear of it. Without a folder
 * to keep it in, it lasts as long as the process.
 */
export class Journal {
  readonly lists = new Map<string, Map<string, unknown>>()
  private persist: Persist | null = null
  private isInTransaction = false
  private hasChangedAnything = false
  private places: Place[] = []
  private undoSteps: (() => void)[] = []
  private afterCommitCallbacks: (() => void)[] = []

  /** From here on, all changes are kept this way; with null, in memory alone. */
  persistWith(keep: Persist | null) {
    this.persist = keep
  }

  /** All that this does before it waits for something belongs together, also what it calls. */
  runTransaction<Result>(work: () => Result): Result {
    if (this.isInTransaction) return work()
    this.isInTransaction = true
    this.hasChangedAnything = false
    try {
      return work()
    } finally {
      // What was done before a refusal, such as counting a wrong code, stays.
      this.commit()
    }
  }

  /** Whether anything has changed, or is going to be told, since this go began. */
  get hasChanges() {
    return this.hasChangedAnything
  }

  /** Told of a change while it is made; without a place, of one that lives in memory alone. */
  recordChange(undo: () => void, place?: Place) {
    this.hasChangedAnything = true
    if (!this.persist || !this.isInTransaction) return
    this.undoSteps.push(undo)
    if (place) this.places.push(place)
  }

  /** Tells somebody of what is being done, once it can't be lost any more. */
  afterCommit(tell: () => void) {
    this.hasChangedAnything = true
    if (this.isInTransaction) this.afterCommitCallbacks.push(tell)
    else tell()
  }

  private commit() {
    const {places, afterCommitCallbacks: telling, undoSteps: undoing} = this
    this.places = []
    this.afterCommitCallbacks = []
    this.undoSteps = []
    try {
      if (places.length > 0) this.persist?.(places)
    } catch (error) {
      for (const undo of undoing.toReversed()) undo()
      throw error
    } finally {
      this.isInTransaction = false
    }
    for (const tell of telling) tell()
  }
}
