import {isRecord} from './checks.ts'
import {isValidKey, unwrap} from './database/values.ts'
import {FunctionError} from './FunctionError.ts'

/** Forms show nothing where nothing stands: an empty text, no tick or no number. */
const normalize = (value: unknown) => unwrap(value) || null

const isSame = (one: unknown, other: unknown): boolean => {
  const [left, right] = [normalize(one), normalize(other)]
  if (!isRecord(left) || !isRecord(right)) return left === right
  const keys = new Set([...Object.keys(left), ...Object.keys(right)])
  return [...keys].every(key => isSame(left[key], right[key]))
}

const isIdList = (value: unknown): value is readonly string[] => Array.isArray(value)

export const conflictError = () =>
  new FunctionError('failed-precondition', 'Somebody else has changed this', {
    reason: 'changed-meanwhile',
  })

/**
 * What one value becomes when somebody who has read `read` makes `own` of it, while by now it is `current`:
 * lists are joined by what was added and removed, records field by field, as `mergeValues` does in the app's
 * forms. Throws where both changed the same.
 */
function mergeValue(read: unknown, own: unknown, current: unknown, isEntry = false): unknown {
  if (isIdList(own)) {
    const [before, now] = [read, current].map(list => (isIdList(list) ? list : []))
    return [
      ...(now ?? []).filter(id => own.includes(id) || !before?.includes(id)),
      ...own.filter(id => !before?.includes(id) && !now?.includes(id)),
    ]
  }
  if (isSame(read, current)) return own
  if (isSame(read, own) || isSame(own, current)) return current
  // A list that is missing has nobody in it. An entry that is missing was taken out of one.
  const parts = [read, own, current].map(value => normalize(value) ?? (isEntry ? null : {}))
  if (!parts.every(isRecord)) {
    throw conflictError()
  }
  const [before = {}, ours = {}, now = {}] = parts
  const keys = new Set(parts.flatMap(part => Object.keys(part)))
  const entries = Array.from(keys, key => [key, mergeValue(before[key], ours[key], now[key], true)])
  return Object.fromEntries(entries.filter(([, value]) => (value ?? null) !== null))
}

/**
 * The fields that a save changes, onto the record as it is by now: a request may have been on its way for
 * long. `read` holds the same fields as they were when the person read them; an older app tells none.
 */
export function mergeIntoRecord<Fields extends object>(
  changes: Fields,
  read: unknown,
  current: object,
): Fields {
  if (!isRecord(read)) return changes
  const now: Record<string, unknown> = {...current}
  const fields = Object.entries(changes).map(([field, own]) => [
    field,
    field in read ? mergeValue(read[field], own, now[field]) : own,
  ])
  return Object.fromEntries(fields) as Fields
}

/**
 * A direct write names below this place, in the same step, what stood where it writes. Only if that still
 * stands there does any of it happen; nothing is stored here.
 */
export const baseValuesPath = 'asRead'

export const isUnchanged = isSame

/** The id of such a write, which stays when the client sends it again. */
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
