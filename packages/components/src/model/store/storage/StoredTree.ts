/**
 * The persisted state consists of small key-value entries, some thousands of them for a busy member.
 *
 *   root:0:[]                              [{"communityProfiles": 0, …}, ["communityProfiles", …]]
 *   root:0:["communityProfiles"]           [{"run": {…}, "walk": {…}}]
 *   root:1:["communityProfiles"]           [{"swim": {…}}]
 *
 * Each entry is one page of an object. Its key contains the page's order and the path to the object.
 * Its text contains some consecutive values of the object, then the keys of those values that have
 * entries of their own, and are 0 here. State stored by older versions must stay readable.
 */
import {lazyObject} from './lazyObject'
import type {EntryChanges, StoredEntry, StoredText} from './StoreStorage'

type PlainObject = Record<string, unknown>

/** Some consecutive keys of an object, stored together in one entry. */
type Page = {keys: string[]; order: number}

/** An object with entries of its own. */
type TreeNode = {
  children: Map<string, TreeNode>
  /** The stored entries, until the object's value is first read. */
  unread?: StoredNode
  /** Created when the object first changes: most objects never do. */
  pageOf?: Map<string, Page>
  pages: Page[]
  /** The keys that lead to the object from the root, as JSON. */
  path: string
  value: PlainObject
}

/** `text` is '' for a value that can't be stored, and '0' for one with entries of its own. */
type WrittenValue = {key: string; text: string}

type PageContent = [values: PlainObject, withOwnEntries: string[]]
type StoredPage = {content?: PageContent; entryKey: string; order: number; text: StoredText}
type StoredNode = {children: Map<string, StoredNode>; pages: StoredPage[]}

export const StateEntryPrefix = 'root:'

/** Called for each dropped entry, and for each value that can't be stored. */
type OnUnreadable = (path: string, isEntry: boolean) => void

/** In characters. Longer pages make changes slower, shorter ones the start. */
const maxPageLength = 4_000

/** Every key takes time to write, however short its value. */
const maxPageKeys = 64

const isPlainObject = (value: unknown): value is PlainObject =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const entryKeyOf = (path: string, order: number) => `${StateEntryPrefix}${order}:${path}`

const childPath = (path: string, key: string) =>
  path === '[]' ? `[${JSON.stringify(key)}]` : `${path.slice(0, -1)},${JSON.stringify(key)}]`

const emptyNode = (path: string): TreeNode => ({children: new Map(), pages: [], path, value: {}})

const mapKeysToPages = (node: TreeNode) => {
  const pageOf = new Map<string, Page>()
  for (const page of node.pages) for (const key of page.keys) pageOf.set(key, page)
  return pageOf
}

/** Parses a page into its values, and the keys whose values have entries of their own. */
const parsePage = (text: string): PageContent => {
  const parsed: unknown = JSON.parse(text)
  if (!Array.isArray(parsed) || !isPlainObject(parsed[0])) throw new Error('not a page')
  return [parsed[0], Array.isArray(parsed[1]) ? parsed[1] : []]
}

const readPageText = (page: StoredPage) =>
  typeof page.text === 'string' ? page.text : (page.text = page.text())

/** Parsed only once, so that readers always get the same objects. */
const readPageContent = (page: StoredPage) => (page.content ??= parsePage(readPageText(page)))

const buildStoredNodes = (entries: Iterable<StoredEntry>, onUnreadable: (key: string) => void) => {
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

/**
 * After this many single reads the whole object is parsed, because each one searches all of its
 * text.
 */
const maxPeeks = 20

/**
 * Reads single values of an object, parsing only the page that contains them. At the start, often
 * only one of thousands of profiles is needed.
 */
const createPeek = ({children, pages}: StoredNode) => {
  const cache = new Map<string, {value: unknown}>()
  return (key: string) => {
    const cached = cache.get(key)
    if (cached || cache.size === maxPeeks || children.has(key)) return cached
    if (!cache.size) pages.sort((a, b) => a.order - b.order)
    const name = `${JSON.stringify(key)}:`
    try {
      const page = pages.findLast(
        candidate =>
          readPageText(candidate).includes(name) &&
          Object.hasOwn(readPageContent(candidate)[0], key),
      )
      const result = {value: page && readPageContent(page)[0][key]}
      cache.set(key, result)
      return result
    } catch {
      // Reading the whole object drops the damaged page.
      return undefined
    }
  }
}

/**
 * The persisted state. Every slice has entries of its own. An object that outgrows a page is split into
 * more entries, so that a change writes a few kilobytes however large the state is.
 *
 * Each entry contains its own position, so the rest stays readable if some entries are lost or outdated.
 *
 * At the start only the slices themselves are parsed. Large objects in them are parsed on first access,
 * because most chats of a long list are never opened.
 */
export class StoredTree {
  private changes = new Map<string, string | null>()
  private readonly onUnreadable: OnUnreadable
  private readonly pagesToRewrite: [TreeNode, Page][] = []
  private readonly root: TreeNode

  constructor(entries: Iterable<StoredEntry>, onUnreadable: OnUnreadable) {
    this.onUnreadable = onUnreadable
    this.root = this.read(
      '[]',
      buildStoredNodes(entries, key => this.drop(key)),
    )
  }

  /** The slices as last stored. */
  get value(): PlainObject {
    return this.root.value
  }

  /** Updates the tree to the given state, and returns the entries to write. */
  update(next: PlainObject): EntryChanges {
    for (const [node, page] of this.pagesToRewrite.splice(0)) this.writePage(node, page)
    this.updateNode(this.root, next)
    const changes = this.changes
    this.changes = new Map()
    return changes
  }

  private drop(entryKey: string) {
    this.changes.set(entryKey, null)
    this.onUnreadable(entryKey, true)
  }

  private read(path: string, unread: StoredNode): TreeNode {
    const node: TreeNode = {...emptyNode(path), unread}
    this.fill(node, node.value)
    // Immer skips frozen objects. Otherwise it would freeze the whole object, level by level, at
    // the first change.
    Object.freeze(node.value)
    return node
  }

  private readLazily(path: string, unread: StoredNode): TreeNode {
    const node: TreeNode = {...emptyNode(path), unread}
    node.value = lazyObject(value => this.fill(node, value), createPeek(unread))
    return node
  }

  private fill(node: TreeNode, value: PlainObject) {
    const {unread} = node
    if (!unread) return
    node.unread = undefined
    const ownEntries = new Set<string>()
    let keyCount = 0
    for (const page of unread.pages.sort((a, b) => a.order - b.order)) {
      const {entryKey, order} = page
      try {
        const [values, withOwnEntries] = readPageContent(page)
        const keys = Object.keys(values)
        Object.assign(value, values)
        node.pages.push({keys, order})
        keyCount += keys.length
        withOwnEntries.forEach(key => ownEntries.add(key))
      } catch {
        this.drop(entryKey)
      }
    }
    if (keyCount > Object.keys(value).length) this.removeDuplicateKeys(node)
    const readChild = (key: string, child: StoredNode = {children: new Map(), pages: []}) => {
      const path = childPath(node.path, key)
      const read = node.path === '[]' ? this.read(path, child) : this.readLazily(path, child)
      node.children.set(key, read)
      value[key] = read.value
    }
    for (const key of ownEntries) readChild(key, unread.children.get(key))
    for (const [key, child] of unread.children) {
      if (ownEntries.has(key)) continue
      const isNamed = Object.hasOwn(value, key)
      if (isNamed && value[key] !== 0) {
        this.removeStored(child)
        continue
      }
      // The page with this key, or its list of keys with own entries, was lost.
      if (!isNamed) {
        if (!node.pages.length) node.pages.push({keys: [], order: 0})
        node.pages.at(-1)?.keys.push(key)
      }
      readChild(key, child)
    }
  }

  /**
   * A key is in two pages if the app was killed while it wrote a split page, or if two browser
   * windows wrote at once. The last one counts.
   */
  private removeDuplicateKeys(node: TreeNode) {
    const pageOf = mapKeysToPages(node)
    for (const page of node.pages) {
      const keys = page.keys.filter(key => pageOf.get(key) === page)
      if (keys.length < page.keys.length) this.pagesToRewrite.push([node, page])
      page.keys = keys
    }
  }

  private removeStored(stored: StoredNode) {
    for (const page of stored.pages) {
      // The previous state may still be read after the entry is deleted.
      readPageText(page)
      this.changes.set(page.entryKey, null)
    }
    stored.children.forEach(child => this.removeStored(child))
  }

  private updateNode(node: TreeNode, next: PlainObject) {
    const before = node.value
    if (before === next) return
    // If `next` was derived from the old value, that one has been read. Otherwise, read it now to
    // learn its keys.
    if (node.unread) Object.keys(before)
    node.value = next
    const pageOf = (node.pageOf ??= mapKeysToPages(node))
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
    if (child.unread) {
      this.removeStored(child.unread)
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
    const parts = this.splitPage(written, index === node.pages.length - 1)
    const nextOrder = node.pages[index + 1]?.order ?? page.order + parts.length
    const step = (nextOrder - page.order) / parts.length
    const added = parts.slice(1).map((part, partIndex) => {
      const order = page.order + step * (partIndex + 1)
      return {keys: part.map(({key}) => key), order}
    })
    const orders = new Set([page.order, nextOrder, ...added.map(({order}) => order)])
    if (orders.size <= parts.length) {
      // No order numbers are left between the neighbours, so the page isn't split.
      this.changes.set(entryKeyOf(node.path, page.order), this.pageText(node, written))
      return
    }
    // Writes the new pages first: if the app is killed in between, a value is stored twice instead
    // of lost.
    added.forEach((newPage, partIndex) => {
      for (const key of newPage.keys) node.pageOf?.set(key, newPage)
      const text = this.pageText(node, parts[partIndex + 1])
      this.changes.set(entryKeyOf(node.path, newPage.order), text)
    })
    page.keys = parts[0].map(({key}) => key)
    node.pages.splice(index + 1, 0, ...added)
    this.changes.set(entryKeyOf(node.path, page.order), this.pageText(node, parts[0]))
  }

  /**
   * Splits a page that is too long. The last page's parts are filled, because new keys are
   * appended; other parts are left half empty, so that they can grow.
   */
  private splitPage(written: WrittenValue[], isLast: boolean) {
    const sizeOf = ({key, text}: WrittenValue) => key.length + text.length + 4
    const total = written.reduce((sum, value) => sum + sizeOf(value), 0)
    if (total <= maxPageLength && written.length <= maxPageKeys) return [written]
    const fill = isLast ? 1 : 1 / 2
    const parts: WrittenValue[][] = []
    let size = 0
    for (const value of written) {
      const part = parts.at(-1)
      size += sizeOf(value)
      if (part && size <= maxPageLength * fill && part.length < maxPageKeys * fill) part.push(value)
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
      if (!isSlice && (text.length <= maxPageLength || !isPlainObject(value))) return text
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
