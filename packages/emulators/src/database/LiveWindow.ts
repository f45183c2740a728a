import {selectWindow} from './queries.ts'
import type {Query} from './queries.ts'
import {emptyBranch, isBranch} from './values.ts'
import type {Value} from './values.ts'

/** What a listener's query sees of a list. It follows the list child by child: there may be thousands. */
export class LiveWindow {
  private keys = new Set<string>()
  private readonly query: Query

  constructor(query: Query) {
    this.query = query
  }

  /** Looks through the whole list. */
  read(list: Value): Value {
    const window = selectWindow(list, this.query)
    this.keys = new Set(isBranch(window) ? Object.keys(window) : [])
    return window
  }

  /** The window after changes of these children; undefined where they don't touch it. */
  follow(list: Value, changed: readonly string[]): Value | undefined {
    const former = this.keys
    const isTouched = changed.some(key => former.has(key))
    // Another one may move up, from anywhere in the list.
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
