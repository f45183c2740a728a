import type {Database, Path} from '../database/Database.ts'
import {emptyBranch, isBranch} from '../database/values.ts'
import type {Stored, Value} from '../database/values.ts'
import {treeList} from './Journal.ts'
import type {RecordFile} from './RecordFile.ts'
import {toPath, toText} from './RecordFile.ts'

/**
 * The database is stored as records that each contain a part of the tree. A record with more characters is
 * split into its children, so that a small change never writes much more than this.
 */
const maxRecordLength = 2000

/** Updates the records that contain these paths. */
export function persistTree(file: RecordFile, database: Database, paths: readonly Path[]) {
  const written = new Set<string>()
  /** Returns whether the value is stored as one record. */
  const put = (place: string, value: Value): boolean => {
    if (value === null) return false
    const text = JSON.stringify(value)
    if (text.length > maxRecordLength && isBranch(value)) {
      for (const [key, child] of Object.entries(value)) put(place + toText([key]), child)
      return false
    }
    file.put(place, text)
    written.add(place)
    return true
  }
  for (const path of paths) {
    const place = toText([treeList, ...path])
    const container = file.findContaining(place)
    if (container === undefined) {
      file.removeBelow(place)
      put(place, database.get(path))
    } else if (!written.has(container)) {
      const isOneRecord = put(container, database.get(toPath(container).slice(1)))
      if (!isOneRecord) file.remove(container)
    }
  }
}

/** Removes inherited properties such as "constructor" from parsed objects, in place for speed. */
function removePrototypes(value: Stored) {
  if (!isBranch(value)) return
  for (const key of Object.keys(value)) removePrototypes(value[key]!)
  Object.setPrototypeOf(value, null)
}

/** Builds the tree from its records. */
export class TreeReader {
  root: Value = null

  add(path: string[], text: string) {
    const value: Stored = JSON.parse(text)
    removePrototypes(value)
    const key = path.pop()
    if (key === undefined) {
      this.root = value
      return
    }
    if (!isBranch(this.root)) this.root = emptyBranch()
    let parent = this.root
    for (const step of path) {
      const next = parent[step]
      parent = isBranch(next) ? next : (parent[step] = emptyBranch())
    }
    parent[key] = value
  }
}
