type PlainObject = Record<string, unknown>

const kindOf = (value: unknown) => {
  if (Array.isArray(value)) return 'list'
  return value === null ? 'null' : typeof value
}

const isPlainObject = (value: unknown): value is PlainObject => kindOf(value) === 'object'

/**
 * A slice as it was stored. What an older version of the app did not know yet, or what has been
 * damaged on the device, is as in the first state.
 */
export const restoreSlice = (first: unknown, stored: unknown) => {
  if (!isPlainObject(first) || !isPlainObject(stored)) return first
  const slice = {...first}
  for (const [field, value] of Object.entries(stored)) {
    const isAsExpected = (first[field] ?? null) === null || kindOf(value) === kindOf(first[field])
    if (isAsExpected) slice[field] = value
  }
  // Frozen, it counts as finished: otherwise the first change would walk through all of it.
  return Object.freeze(slice)
}
