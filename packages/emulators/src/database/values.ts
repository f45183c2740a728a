import {createHash} from 'node:crypto'

/** A stored value never contains null, empty objects or arrays. */
export type Stored = boolean | number | string | {[key: string]: Stored}
export type Value = Stored | null

export class InvalidValueError extends Error {
  /** the field with the invalid value */
  readonly field: string | undefined

  constructor(message: string, field?: string) {
    super(message)
    this.field = field
  }
}

const invalidKey = /[.#$/[\]\p{Control}]/u

export const isValidKey = (key: string) => key !== '' && key.length <= 768 && !invalidKey.test(key)

export const isBranch = (value: Value | undefined): value is {[key: string]: Stored} =>
  typeof value === 'object' && value !== null

/** Creates an object without a prototype, so that "__proto__" is an ordinary key. */
export const emptyBranch = (): {[key: string]: Stored} => Object.create(null)

export const childOf = (value: Value, key: string): Value =>
  isBranch(value) ? (value[key] ?? null) : null

const resolveServerValue = (placeholder: unknown, current: Value, now: number): Value => {
  if (placeholder === 'timestamp') return now
  if (typeof placeholder === 'object' && placeholder !== null && 'increment' in placeholder) {
    const {increment} = placeholder
    if (typeof increment === 'number') {
      return typeof current === 'number' ? current + increment : increment
    }
  }
  throw new InvalidValueError('Unknown server value')
}

/**
 * Converts a value from a client to the form in which it is stored, without ".value" wrappers and empty
 * objects, so that access rules check what is written.
 */
export function unwrap(raw: unknown): unknown {
  if (typeof raw !== 'object' || raw === null) return raw ?? null
  if ('.value' in raw) return unwrap(raw['.value'])
  if ('.sv' in raw) return {'.sv': raw['.sv']}
  const children = Object.entries(raw)
    .filter(([key]) => key !== '.priority')
    .map(([key, child]) => [key, unwrap(child)] as const)
    .filter(([, child]) => child !== null)
  return children.length > 0 ? Object.fromEntries(children) : null
}

/** Converts a written value to the stored form. `current` is the value that it replaces. */
export function toStored(raw: unknown, current: Value, now: number): Value {
  if (raw === null || raw === undefined) return null
  if (typeof raw === 'boolean' || typeof raw === 'string') return raw
  if (typeof raw === 'number' && Number.isFinite(raw)) return raw
  if (typeof raw !== 'object') throw new InvalidValueError('Not a storable value')
  if ('.sv' in raw) return resolveServerValue(raw['.sv'], current, now)
  const branch = emptyBranch()
  let isEmpty = true
  for (const [key, child] of Object.entries(raw)) {
    if (!isValidKey(key)) throw new InvalidValueError(`Invalid key "${key}"`)
    const stored = toStored(child, childOf(current, key), now)
    if (stored === null) continue
    branch[key] = stored
    isEmpty = false
  }
  return isEmpty ? null : branch
}

const toWholeKey = (key: string) => {
  if (!/^-?\d{1,10}$/.test(key)) return null
  const number = Number(key)
  return number >= -2147483648 && number <= 2147483647 ? number : null
}

/** Sorts keys as Firebase does: integers by value, then other keys by code unit. */
export function compareKeys(left: string, right: string): number {
  if (left === right) return 0
  const leftNumber = toWholeKey(left)
  const rightNumber = toWholeKey(right)
  if (leftNumber !== null && rightNumber !== null) {
    return leftNumber - rightNumber || left.length - right.length
  }
  if (leftNumber !== null) return -1
  if (rightNumber !== null) return 1
  return left < right ? -1 : 1
}

const kindRank = (value: Value) => {
  if (value === null) return 0
  if (typeof value === 'boolean') return value ? 2 : 1
  if (typeof value === 'number') return 3
  return typeof value === 'string' ? 4 : 5
}

export function compareValues(left: Value, right: Value): number {
  const byKind = kindRank(left) - kindRank(right)
  if (byKind !== 0) return byKind
  if (typeof left === 'number' && typeof right === 'number') return left - right
  if (typeof left === 'string' && typeof right === 'string') {
    return left === right ? 0 : left < right ? -1 : 1
  }
  return 0
}

const sha1 = (text: string) => createHash('sha1').update(text, 'utf8').digest('base64')

/** The hash with which a transaction names the value that it started from. */
export function hashValue(value: Value): string {
  if (value === null) return ''
  if (typeof value === 'number') {
    const bytes = Buffer.alloc(8)
    bytes.writeDoubleBE(value)
    return sha1(`number:${bytes.toString('hex')}`)
  }
  if (typeof value !== 'object') return sha1(`${typeof value}:${value}`)
  const keys = Object.keys(value).sort(compareKeys)
  return sha1(keys.map(key => `:${key}:${hashValue(value[key] ?? null)}`).join(''))
}
