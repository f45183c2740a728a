import {FunctionError} from '../FunctionError.ts'

/** The name of a list, and an id or a path in it. */
export type Place = readonly [list: string, ...path: string[]]

/** The list that is the database's tree; its records have paths. */
export const treeList = 'tree'

/** Writes down what stands at these places by now: all of it or, when it throws, nothing. */
type Keep = (places: readonly Place[]) => void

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
  private keep: Keep | null = null
  private isOpen = false
  private hasDone = false
  private places: Place[] = []
  private undoing: (() => void)[] = []
  private telling: (() => void)[] = []

  /** From here on, all changes are kept this way; with null, in memory alone. */
  keepBy(keep: Keep | null) {
    this.keep = keep
  }

  /** All that this does before it waits for something belongs together, also what it calls. */
  inOneGo<Result>(work: () => Result): Result {
    if (this.isOpen) return work()
    this.isOpen = true
    this.hasDone = false
    try {
      return work()
    } finally {
      // What was done before a refusal, such as counting a wrong code, stays.
      this.close()
    }
  }

  /** Whether anything has changed, or is going to be told, since this go began. */
  get hasWork() {
    return this.hasDone
  }

  /** Told of a change while it is made; without a place, of one that lives in memory alone. */
  note(undo: () => void, place?: Place) {
    this.hasDone = true
    if (!this.keep || !this.isOpen) return
    this.undoing.push(undo)
    if (place) this.places.push(place)
  }

  /** Tells somebody of what is being done, once it can't be lost any more. */
  whenKept(tell: () => void) {
    this.hasDone = true
    if (this.isOpen) this.telling.push(tell)
    else tell()
  }

  private close() {
    const {places, telling, undoing} = this
    this.places = []
    this.telling = []
    this.undoing = []
    try {
      if (places.length > 0) this.keep?.(places)
    } catch (error) {
      for (const undo of undoing.toReversed()) undo()
      throw error
    } finally {
      this.isOpen = false
    }
    for (const tell of telling) tell()
  }
}
