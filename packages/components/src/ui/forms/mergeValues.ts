import {isEqual} from 'es-toolkit/predicate/isEqual'
import {isPlainObject} from 'es-toolkit/predicate/isPlainObject'

/** Text fields are trimmed before they are saved. */
export const withoutEdges = (value: unknown) => (typeof value === 'string' ? value.trim() : value)

const isIdList = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every(id => typeof id === 'string')

const mergeIds = (over: readonly string[], own: readonly string[], current: readonly string[]) => [
  ...current.filter(id => own.includes(id) || !over.includes(id)),
  ...own.filter(id => !over.includes(id) && !current.includes(id)),
]

/**
 * Three-way merge of a value that two people have edited; `base` is the value that both started from. Lists
 * of ids merge by added and removed ids, objects by field. For other values the own value wins if it was
 * changed. The back end merges lists in the same way.
 */
export const mergeValues = <Value>(over: Value, own: Value, current: Value): Value => {
  if (isEqual(over, own)) return current
  if (isIdList(over) && isIdList(own) && isIdList(current)) {
    return mergeIds(over, own, current) as Value
  }
  if (isPlainObject(over) && isPlainObject(own) && isPlainObject(current)) {
    return mergeFields(over, own, current) as Value
  }
  return own
}

const mergeFields = (
  over: Record<PropertyKey, unknown>,
  own: Record<PropertyKey, unknown>,
  current: Record<PropertyKey, unknown>,
) => {
  const merged = {...current}
  for (const field of new Set([...Object.keys(over), ...Object.keys(own)])) {
    if (isEqual(over[field], own[field])) continue
    if (field in own) merged[field] = mergeValues(over[field], own[field], merged[field])
    else delete merged[field]
  }
  return merged
}

/** Whether both sides changed the same value differently, so that a merge would lose one of the changes. */
export const isCrossed = (over: unknown, own: unknown, current: unknown): boolean => {
  if (isEqual(over, own) || isEqual(over, current) || isEqual(own, current)) return false
  if (isIdList(over) && isIdList(own) && isIdList(current)) return false
  if (!isPlainObject(over) || !isPlainObject(own) || !isPlainObject(current)) return true
  return Object.keys({...over, ...own}).some(field =>
    isCrossed(over[field], own[field], current[field]),
  )
}
