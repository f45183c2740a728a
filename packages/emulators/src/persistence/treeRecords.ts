import type {Database, Path} from '../database/Database.ts'
import {emptyBranch, isBranch} from '../database/values.ts'
import type {Stored, Value} from '../database/values.ts'
import {treeList} from './Journal.ts'
import type {RecordFile} from './RecordFile.ts'
import {toPath, toText} from './RecordFile.ts'

/**
 * The tree lies in pieces: each is a record that holds all below its place. One that has grown past so
 * many characters is parted into its children: a change writes no more than that, however much there is.
 */
const maxRecordLength = 2000

/** Brings the pieces in step with what stands at these paths by now. */
export function persistTree(file: RecordFile, database: Database, paths: readonly Path[]) {
  const written = new Set<string>()
  /** Answers whether it stands there in one piece. */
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
    const around = file.findContaining(place)
    if (around === undefined) {
      file.removeBelow(place)
      put(place, database.get(path))
    } else if (!written.has(around)) {
      const isOnePiece = put(around, database.get(toPath(around).slice(1)))
      if (!isOnePiece) file.remove(around)
    }
  }
}

/** Parsed objects know words that nobody has told them, such as "constructor". In place: there are many. */
function removePrototypes(value: Stored) {
  if (!isBranch(value)) return
  for (const key of Object.keys(value)) removePrototypes(value[key]!)
  Object.setPrototypeOf(value, null)
}

/** Puts the pieces together again. */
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
