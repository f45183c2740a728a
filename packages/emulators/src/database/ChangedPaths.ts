import type {Path} from './Database.ts'

/** `changedIn` is the number of the first write that changed the node. */
type PathNode = {changedIn?: number; children: Map<string, PathNode>}

const createNode = (): PathNode => ({children: new Map()})

const listChanges = (node: PathNode, path: Path = []): {changedIn: number; path: Path}[] =>
  node.changedIn === undefined
    ? [...node.children].flatMap(([key, child]) => listChanges(child, [...path, key]))
    : [{changedIn: node.changedIn, path}]

/** Collects the paths that writes have changed, so that each listener can look up those that concern it. */
export class ChangedPaths {
  private readonly root = createNode()
  private writes = 0

  /** Adds the paths of one write. */
  add(paths: readonly Path[]) {
    this.writes += 1
    for (const path of paths) {
      let node = this.root
      for (const key of path) {
        const next = node.children.get(key) ?? createNode()
        node.children.set(key, next)
        node = next
      }
      node.changedIn ??= this.writes
    }
  }

  /**
   * Returns the changed paths at or below a path, relative to it, and the number of the first write. An empty
   * relative path means that the whole value has changed.
   */
  find(path: Path): {changedIn: number; paths: readonly Path[]} | null {
    let node: PathNode | undefined = this.root
    for (const key of path) {
      if (node.changedIn !== undefined) break
      node = node.children.get(key)
      if (!node) return null
    }
    const changes = listChanges(node)
    return {
      changedIn: changes.reduce((first, {changedIn}) => Math.min(first, changedIn), Infinity),
      paths: changes.map(change => change.path),
    }
  }
}
