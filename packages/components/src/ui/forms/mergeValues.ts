import {isEqual} from 'es-toolkit/predicate/isEqual'
import {isPlainObject} from 'es-toolkit/predicate/isPlainObject'

/** Text fields are trimmed before they are saved. */
export const trimText = (value: unknown) => (typeof value === 'string' ? value.trim() : value)

const isIdList = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every(id => typeof id === 'string')

const mergeIds = (base: readonly string[], own: readonly string[], current: readonly string[]) => [
  ...current.filter(id => own.includes(id) || !base.includes(id)),
  ...own.filter(id => !base.includes(id) && !current.includes(id)),
]

/**
 * Three-way merge of a value that two people have edited; `base` is the value that both started from. Lists
 * of ids merge by added and removed ids, objects by field. For other values the own value wins if it was
 * changed. The back end merges lists in the same way.
 */
export const mergeValues = <Value>(base: Value, own: Value, current: Value): Value => {
  if (isEqual(base, own)) return current
  if (isIdList(base) && isIdList(own) && isIdList(current)) {
    return mergeIds(base, own, current) as Value
  }
  if (isPlainObject(base) && isPlainObject(own) && isPlainObject(current)) {
    return mergeFields(base, own, current) as Value
  }
  return own
}

const mergeFields = (
  base: Record<PropertyKey, unknown>,
  own: Record<PropertyKey, unknown>,
  current: Record<PropertyKey, unknown>,
) => {
  const merged = {...current}
  for (const field of new Set([...Object.keys(base), ...Object.keys(own)])) {
    if (isEqual(base[field], own[field])) continue
    if (field in own) merged[field] = mergeValues(base[field], own[field], merged[field])
    else delete merged[field]
  }
  return merged
}

/** Whether both sides changed the same value differently, so that a merge would lose one of the changes. */
export const isConflict = (base: unknown, own: unknown, current: unknown): boolean => {
  if (isEqual(base, own) || isEqual(base, current) || isEqual(own, current)) return false
  if (isIdList(base) && isIdList(own) && isIdList(current)) return false
  if (!isPlainObject(base) || !isPlainObject(own) || !isPlainObject(current)) return true
  return Object.keys({...base, ...own}).some(field =>
    isConflict(base[field], own[field], current[field]),
  )
}
