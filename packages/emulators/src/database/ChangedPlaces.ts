import type {Path} from './Database.ts'

type PathNode = {below: Map<string, PathNode>; changedIn?: number}

const createNode = (): PathNode => ({below: new Map()})

const listChanges = (place: PathNode, path: Path = []): {changedIn: number; path: Path}[] =>
  place.changedIn === undefined
    ? [...place.below].flatMap(([key, child]) => listChanges(child, [...path, key]))
    : [{changedIn: place.changedIn, path}]

/** Where some writes have changed the tree. Each listener asks for its own part of it alone. */
export class ChangedPaths {
  private readonly root = createNode()
  private writes = 0

  /** Adds the places of one more write. */
  add(paths: readonly Path[]) {
    this.writes += 1
    for (const path of paths) {
      let place = this.root
      for (const key of path) {
        const next = place.below.get(key) ?? createNode()
        place.below.set(key, next)
        place = next
      }
      place.changedIn ??= this.writes
    }
  }

  /**
   * What has changed at a path or below, as paths from there, and in which write first. An empty one
   * stands for all of it.
   */
  find(path: Path): {changedIn: number; paths: readonly Path[]} | null {
    let place: PathNode | undefined = this.root
    for (const key of path) {
      if (place.changedIn !== undefined) break
      place = place.below.get(key)
      if (!place) return null
    }
    const changes = listChanges(place)
    return {
      changedIn: changes.reduce((first, {changedIn}) => Math.min(first, changedIn), Infinity),
      paths: changes.map(change => change.path),
    }
  }
}
