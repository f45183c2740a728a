import {isRecord} from './checks.ts'
import {isValidKey, unwrap} from './database/values.ts'
import {FunctionError} from './FunctionError.ts'

/** Treats an empty text, `false` and 0 as a missing value, as forms do. */
const normalize = (value: unknown) => unwrap(value) || null

const isSame = (one: unknown, other: unknown): boolean => {
  const [left, right] = [normalize(one), normalize(other)]
  if (!isRecord(left) || !isRecord(right)) return left === right
  const keys = new Set([...Object.keys(left), ...Object.keys(right)])
  return [...keys].every(key => isSame(left[key], right[key]))
}

const isIdList = (value: unknown): value is readonly string[] => Array.isArray(value)

export const conflictError = () =>
  new FunctionError('failed-precondition', 'Another user has changed this', {
    reason: 'changed-meanwhile',
  })

/**
 * Merges the user's value `own` with the stored value `current`; `base` is what the user's edit started from.
 * Merges additions and removals in lists, and records field by field. Throws on a conflict. `mergeValues`
 * does the same in the app's forms.
 */
function mergeValue(base: unknown, own: unknown, current: unknown, isEntry = false): unknown {
  if (isIdList(own)) {
    const [before, now] = [base, current].map(list => (isIdList(list) ? list : []))
    return [
      ...(now ?? []).filter(id => own.includes(id) || !before?.includes(id)),
      ...own.filter(id => !before?.includes(id) && !now?.includes(id)),
    ]
  }
  if (isSame(base, current)) return own
  if (isSame(base, own) || isSame(own, current)) return current
  // A missing record is empty, but a missing entry of a record was removed.
  const parts = [base, own, current].map(value => normalize(value) ?? (isEntry ? null : {}))
  if (!parts.every(isRecord)) {
    throw conflictError()
  }
  const [before = {}, ours = {}, now = {}] = parts
  const keys = new Set(parts.flatMap(part => Object.keys(part)))
  const entries = Array.from(keys, key => [key, mergeValue(before[key], ours[key], now[key], true)])
  return Object.fromEntries(entries.filter(([, value]) => (value ?? null) !== null))
}

/**
 * Merges the changed fields of a record with its current version. `base` has the values that the user's edit
 * started from; older apps don't send it, so their changes overwrite the record.
 */
export function mergeIntoRecord<Fields extends object>(
  changes: Fields,
  base: unknown,
  current: object,
): Fields {
  if (!isRecord(base)) return changes
  const now: Record<string, unknown> = {...current}
  const fields = Object.entries(changes).map(([field, own]) => [
    field,
    field in base ? mergeValue(base[field], own, now[field]) : own,
  ])
  return Object.fromEntries(fields) as Fields
}

/**
 * A direct database write can include, below this path, the values that it expects to replace. The write
 * fails if they have changed. Nothing is stored at this path.
 */
export const baseValuesPath = 'asRead'

export const isUnchanged = isSame

/** Separates the request id, which is the same when the client repeats a write, from the changes. */
export const readRequestId = <Change extends readonly [path: readonly string[], value: unknown]>(
  changes: readonly Change[],
) => {
  const isId = ([path]: Change) => path.join('/') === `${baseValuesPath}/requestId`
  const id = changes.find(isId)?.[1]
  return {
    others: changes.filter(change => !isId(change)),
    requestId: typeof id === 'string' && isValidKey(id) ? id : undefined,
  }
}
