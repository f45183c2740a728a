import {isFlag} from '../checks.ts'
import type {Check} from '../checks.ts'
import {
  childOf,
  compareKeys,
  compareValues,
  emptyBranch,
  InvalidValueError,
  isBranch,
} from './values.ts'
import type {Value} from './values.ts'

/** A query in the client's protocol. A bound applies if its field is present, even with the value null. */
export type Query = {
  /** order by: a child path, ".key" or ".value"; the default is the priority, which no record has */
  i?: string
  /** limit, and whether it keeps the first ("l") or the last ("r") */
  l?: number
  vf?: 'l' | 'r'
  /** start and end: value, key, inclusive */
  sp?: Value
  sn?: string
  sin?: boolean
  ep?: Value
  en?: string
  ein?: boolean
}

const isKeyOrPath: Check = value => typeof value === 'string' && value.length <= 1000
const isPlain: Check = value => typeof value !== 'object' || value === null

const checks: Readonly<Record<keyof Query, Check>> = {
  ein: isFlag,
  en: isKeyOrPath,
  ep: isPlain,
  i: isKeyOrPath,
  l: value => Number.isInteger(value) && Number(value) > 0,
  sin: isFlag,
  sn: isKeyOrPath,
  sp: isPlain,
  vf: value => value === 'l' || value === 'r',
}

/** Rejects an invalid query when it arrives, because a listener's query runs with every later write. */
export function readQuery(given: unknown): Query {
  const query = Object.entries(checks).filter(([part]) => Object.hasOwn(Object(given), part))
  const invalid = query.find(([part, check]) => !check(Object(given)[part]))
  if (invalid) throw new InvalidValueError(`The query has an invalid "${invalid[0]}"`)
  return Object.fromEntries(query.map(([part]) => [part, Object(given)[part]]))
}

type Row = {key: string; sortValue: Value}

const orderValue = (child: Value, orderBy: string): Value => {
  if (orderBy === '.priority') return null
  if (orderBy === '.value') return child
  return orderBy
    .split('/')
    .filter(Boolean)
    .reduce<Value>((value, key) => childOf(value, key), child)
}

/** Firebase clients send [MIN_NAME] and [MAX_NAME] for `endBefore` and `startAfter` without a key. */
const compareWithBoundKey = (key: string, bound: string) => {
  if (bound === '[MIN_NAME]') return 1
  if (bound === '[MAX_NAME]') return -1
  return compareKeys(key, bound)
}

const compareRows = (left: Row, right: Row) =>
  compareValues(left.sortValue, right.sortValue) || compareKeys(left.key, right.key)

/** Returns a negative number if the row is before the bound, and a positive one if it is after. */
const compareWithBound = (
  row: Row,
  byKey: boolean,
  value: Value | undefined,
  key: string | undefined,
): number => {
  if (byKey) return compareWithBoundKey(row.key, String(value))
  const byValue = compareValues(row.sortValue, value ?? null)
  return byValue !== 0 || key === undefined ? byValue : compareWithBoundKey(row.key, key)
}

/** Returns the children that match a query. */
export function selectWindow(value: Value, query: Query): Value {
  if (!isBranch(value)) return Object.keys(query).length === 0 ? value : null
  const orderBy = query.i ?? '.priority'
  const byKey = orderBy === '.key'
  const hasStart = 'sp' in query || query.sn !== undefined
  const hasEnd = 'ep' in query || query.en !== undefined
  if (!hasStart && !hasEnd && query.l === undefined) return value

  let rows = Object.keys(value).map(key => ({
    key,
    // Rows with equal sort values are sorted by key.
    sortValue: byKey ? null : orderValue(value[key] ?? null, orderBy),
  }))
  if (hasStart) {
    rows = rows.filter(row => {
      const order = compareWithBound(row, byKey, query.sp, query.sn)
      return order > 0 || (order === 0 && query.sin !== false)
    })
  }
  if (hasEnd) {
    rows = rows.filter(row => {
      const order = compareWithBound(row, byKey, query.ep, query.en)
      return order < 0 || (order === 0 && query.ein !== false)
    })
  }
  if (query.l !== undefined && rows.length > query.l) {
    rows.sort(compareRows)
    rows = query.vf === 'r' ? rows.slice(-query.l) : rows.slice(0, query.l)
  }
  if (rows.length === 0) return null
  const window = emptyBranch()
  for (const {key} of rows) {
    const child = value[key]
    if (child !== undefined) window[key] = child
  }
  return window
}
