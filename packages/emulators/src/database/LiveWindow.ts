import {selectWindow} from './queries.ts'
import type {Query} from './queries.ts'
import {emptyBranch, isBranch} from './values.ts'
import type {Value} from './values.ts'

/** The children of a list that match a listener's query, updated without reading the whole list again. */
export class LiveWindow {
  private keys = new Set<string>()
  private readonly query: Query

  constructor(query: Query) {
    this.query = query
  }

  /** Reads the whole list. */
  read(list: Value): Value {
    const window = selectWindow(list, this.query)
    this.keys = new Set(isBranch(window) ? Object.keys(window) : [])
    return window
  }

  /** Returns the matching children after a change, or undefined if they are the same. */
  update(list: Value, changed: readonly string[]): Value | undefined {
    const former = this.keys
    const isTouched = changed.some(key => former.has(key))
    // If the query has a limit, any other child can take the place of one that is removed.
    if (!isBranch(list) || (isTouched && former.size === this.query.l)) return this.read(list)
    const candidates = emptyBranch()
    for (const key of [...former, ...changed]) {
      const child = list[key]
      if (child !== undefined) candidates[key] = child
    }
    const window = this.read(candidates)
    return isTouched || changed.some(key => this.keys.has(key)) ? window : undefined
  }
}
