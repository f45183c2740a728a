import {isEqual} from 'es-toolkit/predicate/isEqual'
import {isPlainObject} from 'es-toolkit/predicate/isPlainObject'

/** What two people changed of one record, each knowing only `over`: where both did, it is the own change. */
export const mergeRecords = <Fields extends object>(
  over: Fields,
  own: Fields,
  current: Fields,
): Fields => {
  const merged = {...current} as Record<string, unknown>
  const [before, after] = [over, own] as [Record<string, unknown>, Record<string, unknown>]
  for (const field of new Set([...Object.keys(before), ...Object.keys(after)])) {
    const [old, value, held] = [before[field], after[field], merged[field]]
    if (isEqual(old, value)) continue
    if (!(field in after)) delete merged[field]
    else if (isPlainObject(old) && isPlainObject(value) && isPlainObject(held)) {
      merged[field] = mergeRecords(old, value, held)
    } else merged[field] = value
  }
  return merged as Fields
}
