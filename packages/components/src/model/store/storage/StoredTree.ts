/**
 * What lies on the device: short texts under keys, some thousands for a heavy user.
 *
 *   root:0:[]                              [{"communityProfiles": 0, …}, ["communityProfiles", …]]
 *   root:0:["communityProfiles"]           [{"run": {…}, "walk": {…}}]
 *   root:1:["communityProfiles"]           [{"swim": {…}}]
 *
 * A key names a page: its place among the object's pages, and the path to the object. A text holds
 * some neighbouring values of the object, then the names of those that have pages of their own, for
 * which a 0 stands. Everybody's data are read by this file: what an earlier version wrote must stay
 * readable.
 */
import {lazyObject} from './lazyObject'
import type {EntryChanges, StoredEntry, StoredText} from './StoreStorage'

type PlainObject = Record<string, unknown>

/** Some neighbouring keys of one object, kept together in one entry. */
type Page = {keys: string[]; order: number}

/** An object that has entries of its own. */
type TreeNode = {
  children: Map<string, TreeNode>
  /** Its entries as they were found, until its value is first read. */
  found?: StoredNode
  /** Made when the object first changes: most objects never do in a run. */
  pageOf?: Map<string, Page>
  pages: Page[]
  /** The way to the object from the root, as JSON text. */
  path: string
  value: PlainObject
}

/** The text is '' for a value without one, and '0' for a value with entries of its own. */
type WrittenValue = {key: string; text: string}

type PageContent = [values: PlainObject, withOwnEntries: string[]]
type StoredPage = {content?: PageContent; entryKey: string; order: number; text: StoredText}
type StoredNode = {children: Map<string, StoredNode>; pages: StoredPage[]}

export const StateEntryPrefix = 'root:'

/** Told of an entry that was dropped, or of a value that has no text to store. */
type OnUnreadable = (place: string, isEntry: boolean) => void

/** Longer pages make each change dearer, shorter ones make the start slower. */
const pageSize = 4_000

/** Each key costs, however short its value. */
const pageKeys = 64

const isPlainObject = (value: unknown): value is PlainObject =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const entryKeyOf = (path: string, order: number) => `${StateEntryPrefix}${order}:${path}`

const childPath = (path: string, key: string) =>
  path === '[]' ? `[${JSON.stringify(key)}]` : `${path.slice(0, -1)},${JSON.stringify(key)}]`

const emptyNode = (path: string): TreeNode => ({children: new Map(), pages: [], path, value: {}})

const pageOfEachKey = (node: TreeNode) => {
  const pageOf = new Map<string, Page>()
  for (const page of node.pages) for (const key of page.keys) pageOf.set(key, page)
  return pageOf
}

/** A page's text: its values, then the keys whose values have entries of their own. */
const parsePage = (text: string): PageContent => {
  const parsed: unknown = JSON.parse(text)
  if (!Array.isArray(parsed) || !isPlainObject(parsed[0])) throw new Error('not a page')
  return [parsed[0], Array.isArray(parsed[1]) ? parsed[1] : []]
}

const textOf = (page: StoredPage) =>
  typeof page.text === 'string' ? page.text : (page.text = page.text())

/** Parsed once: what somebody has seen of it stays the same object. */
const contentOf = (page: StoredPage) => (page.content ??= parsePage(textOf(page)))

const sortEntries = (entries: Iterable<StoredEntry>, onUnreadable: (key: string) => void) => {
  const root: StoredNode = {children: new Map(), pages: []}
  const nodes = new Map<string, StoredNode>()
  const findNode = (pathText: string) => {
    const path: unknown = JSON.parse(pathText)
    if (!Array.isArray(path)) throw new Error('not an entry')
    let node = root
    for (const key of path) {
      let child = node.children.get(key)
      if (!child) node.children.set(key, (child = {children: new Map(), pages: []}))
      node = child
    }
    nodes.set(pathText, node)
    return node
  }
  for (const [entryKey, text] of entries) {
    try {
      const colon = entryKey.indexOf(':', StateEntryPrefix.length)
      const order = Number(entryKey.slice(StateEntryPrefix.length, colon))
      if (!Number.isFinite(order)) throw new Error('not an entry')
      const path = entryKey.slice(colon + 1)
      const node = nodes.get(path) ?? findNode(path)
      node.pages.push({entryKey, order, text})
    } catch {
      onUnreadable(entryKey)
    }
  }
  return root
}

/** More of them and the whole object is parsed: each look searches all of its text. */
const maxPeeks = 20

/** One person's profile is often all that a start needs of thousands: only its page is parsed. */
const peekInto = ({children, pages}: StoredNode) => {
  const seen = new Map<string, {value: unknown}>()
  return (key: string) => {
    const known = seen.get(key)
    if (known || seen.size === maxPeeks || children.has(key)) return known
    if (!seen.size) pages.sort((a, b) => a.order - b.order)
    const name = `${JSON.stringify(key)}:`
    try {
      const page = pages.findLast(
        candidate =>
          textOf(candidate).includes(name) && Object.hasOwn(contentOf(candidate)[0], key),
      )
      const answer = {value: page && contentOf(page)[0][key]}
      seen.set(key, answer)
      return answer
    } catch {
      // The whole object's reader drops the damaged page.
      return undefined
    }
  }
}

/**
 * The state as it lies on the device. Every slice has entries of its own, and an object that grows
 * past a page is divided further, so that a change writes a few kilobytes however much is held.
 *
 * Entries name their place themselves. Whichever of them are lost or older than the others, the
 * rest can be read.
 *
 * A start reads the slices themselves. The large objects in them are parsed when somebody first
 * looks into them: most chats of a long list are not opened in a run.
 */
export class StoredTree {
  private changes = new Map<string, string | null>()
  private readonly onUnreadable: OnUnreadable
  private readonly outdated: [TreeNode, Page][] = []
  private readonly root: TreeNode

  constructor(entries: Iterable<StoredEntry>, onUnreadable: OnUnreadable) {
    this.onUnreadable = onUnreadable
    this.root = this.read(
      '[]',
      sortEntries(entries, key => this.drop(key)),
    )
  }

  /** The slices as they were last stored. */
  get value(): PlainObject {
    return this.root.value
  }

  /** Takes over the state and answers what has to be written for it. */
  update(next: PlainObject): EntryChanges {
    for (const [node, page] of this.outdated.splice(0)) this.writePage(node, page)
    this.updateNode(this.root, next)
    const changes = this.changes
    this.changes = new Map()
    return changes
  }

  private drop(entryKey: string) {
    this.changes.set(entryKey, null)
    this.onUnreadable(entryKey, true)
  }

  private read(path: string, found: StoredNode): TreeNode {
    const node: TreeNode = {...emptyNode(path), found}
    this.fill(node, node.value)
    // Frozen, it counts as finished: otherwise the first change would walk through all of it.
    Object.freeze(node.value)
    return node
  }

  private readLater(path: string, found: StoredNode): TreeNode {
    const node: TreeNode = {...emptyNode(path), found}
    node.value = lazyObject(value => this.fill(node, value), peekInto(found))
    return node
  }

  private fill(node: TreeNode, value: PlainObject) {
    const {found} = node
    if (!found) return
    node.found = undefined
    const ownEntries = new Set<string>()
    let keyCount = 0
    for (const page of found.pages.sort((a, b) => a.order - b.order)) {
      const {entryKey, order} = page
      try {
        const [values, withOwnEntries] = contentOf(page)
        const keys = Object.keys(values)
        Object.assign(value, values)
        node.pages.push({keys, order})
        keyCount += keys.length
        withOwnEntries.forEach(key => ownEntries.add(key))
      } catch {
        this.drop(entryKey)
      }
    }
    if (keyCount > Object.keys(value).length) this.keepLastPlaces(node)
    const readChild = (key: string, child: StoredNode = {children: new Map(), pages: []}) => {
      const path = childPath(node.path, key)
      const read = node.path === '[]' ? this.read(path, child) : this.readLater(path, child)
      node.children.set(key, read)
      value[key] = read.value
    }
    for (const key of ownEntries) readChild(key, found.children.get(key))
    for (const [key, child] of found.children) {
      if (ownEntries.has(key)) continue
      const isNamed = Object.hasOwn(value, key)
      if (isNamed && value[key] !== 0) {
        this.forget(child)
        continue
      }
      // The page that named it is lost, or the list in which the page did so.
      if (!isNamed) {
        if (!node.pages.length) node.pages.push({keys: [], order: 0})
        node.pages.at(-1)?.keys.push(key)
      }
      readChild(key, child)
    }
  }

  /** The app was killed between the writes of a page's two halves, or two windows wrote at once. */
  private keepLastPlaces(node: TreeNode) {
    const pageOf = pageOfEachKey(node)
    for (const page of node.pages) {
      const keys = page.keys.filter(key => pageOf.get(key) === page)
      if (keys.length < page.keys.length) this.outdated.push([node, page])
      page.keys = keys
    }
  }

  private forget(stored: StoredNode) {
    for (const page of stored.pages) {
      // Whoever still holds the former state may read it after the entry is gone.
      textOf(page)
      this.changes.set(page.entryKey, null)
    }
    stored.children.forEach(child => this.forget(child))
  }

  private updateNode(node: TreeNode, next: PlainObject) {
    const before = node.value
    if (before === next) return
    // Whoever made the next value from the last one has read it; a replaced one may be unread.
    if (node.found) Object.keys(before)
    node.value = next
    const pageOf = (node.pageOf ??= pageOfEachKey(node))
    const changed = new Set<Page>()
    const keys = Object.keys(next)
    for (const key of keys) {
      const value = next[key]
      if (value === before[key] && (value !== undefined || pageOf.has(key))) continue
      let page = pageOf.get(key)
      if (!page) {
        page = node.pages.at(-1)
        if (!page) node.pages.push((page = {keys: [], order: 0}))
        page.keys.push(key)
        pageOf.set(key, page)
        changed.add(page)
        continue
      }
      const child = node.children.get(key)
      if (child && isPlainObject(value)) this.updateNode(child, value)
      else {
        if (child) this.removeChild(node, key, child)
        changed.add(page)
      }
    }
    if (keys.length < pageOf.size) {
      for (const [key, page] of pageOf) {
        if (Object.hasOwn(next, key)) continue
        const child = node.children.get(key)
        if (child) this.removeChild(node, key, child)
        pageOf.delete(key)
        changed.add(page)
      }
      for (const page of changed) page.keys = page.keys.filter(key => pageOf.get(key) === page)
    }
    for (const page of changed) this.writePage(node, page)
  }

  private removeChild(node: TreeNode, key: string, child: TreeNode) {
    node.children.delete(key)
    if (child.found) {
      this.forget(child.found)
      return
    }
    for (const page of child.pages) this.changes.set(entryKeyOf(child.path, page.order), null)
    for (const [name, grandchild] of child.children) this.removeChild(child, name, grandchild)
  }

  private writePage(node: TreeNode, page: Page) {
    const index = node.pages.indexOf(page)
    if (!page.keys.length) {
      node.pages.splice(index, 1)
      this.changes.set(entryKeyOf(node.path, page.order), null)
      return
    }
    const written = page.keys.map(key => ({key, text: this.writeValue(node, key)}))
    const parts = this.divide(written, index === node.pages.length - 1)
    const nextOrder = node.pages[index + 1]?.order ?? page.order + parts.length
    const step = (nextOrder - page.order) / parts.length
    const added = parts.slice(1).map((part, place) => {
      const order = page.order + step * (place + 1)
      return {keys: part.map(({key}) => key), order}
    })
    const orders = new Set([page.order, nextOrder, ...added.map(({order}) => order)])
    if (orders.size <= parts.length) {
      // No number is left between the neighbours: the page stays whole.
      this.changes.set(entryKeyOf(node.path, page.order), this.pageText(node, written))
      return
    }
    // The new pages first: if the app is killed in between, a value stands twice and none is lost.
    added.forEach((newPage, place) => {
      for (const key of newPage.keys) node.pageOf?.set(key, newPage)
      const text = this.pageText(node, parts[place + 1])
      this.changes.set(entryKeyOf(node.path, newPage.order), text)
    })
    page.keys = parts[0].map(({key}) => key)
    node.pages.splice(index + 1, 0, ...added)
    this.changes.set(entryKeyOf(node.path, page.order), this.pageText(node, parts[0]))
  }

  /** A last page is left full, as new keys follow it; another one gets room to grow. */
  private divide(written: WrittenValue[], isLast: boolean) {
    const sizeOf = ({key, text}: WrittenValue) => key.length + text.length + 4
    const total = written.reduce((sum, value) => sum + sizeOf(value), 0)
    if (total <= pageSize && written.length <= pageKeys) return [written]
    const fill = isLast ? 1 : 1 / 2
    const parts: WrittenValue[][] = []
    let size = 0
    for (const value of written) {
      const part = parts.at(-1)
      size += sizeOf(value)
      if (part && size <= pageSize * fill && part.length < pageKeys * fill) part.push(value)
      else {
        parts.push([value])
        size = sizeOf(value)
      }
    }
    return parts
  }

  private pageText(node: TreeNode, written: WrittenValue[]) {
    const values = written
      .filter(({text}) => text)
      .map(({key, text}) => `${JSON.stringify(key)}:${text}`)
      .join(',')
    const ownEntries = written.map(({key}) => key).filter(key => node.children.has(key))
    return `[{${values}}${ownEntries.length ? `,${JSON.stringify(ownEntries)}` : ''}]`
  }

  private writeValue(node: TreeNode, key: string) {
    if (node.children.has(key)) return '0'
    const value = node.value[key]
    try {
      const isSlice = node === this.root && isPlainObject(value)
      const text = isSlice ? '' : (JSON.stringify(value) ?? '')
      if (!isSlice && (text.length <= pageSize || !isPlainObject(value))) return text
    } catch {
      this.onUnreadable(childPath(node.path, key), false)
      return ''
    }
    const child = emptyNode(childPath(node.path, key))
    node.children.set(key, child)
    this.updateNode(child, isPlainObject(value) ? value : {})
    return '0'
  }
}
