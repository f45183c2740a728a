type PlainObject = Record<string, unknown>

const kindOf = (value: unknown) => {
  if (Array.isArray(value)) return 'list'
  return value === null ? 'null' : typeof value
}

const isPlainObject = (value: unknown): value is PlainObject => kindOf(value) === 'object'

/**
 * Merges a stored slice into its initial state. Fields that are missing or of an unexpected type,
 * because of an older app version or damaged storage, get their initial value.
 */
export const restoreSlice = (first: unknown, stored: unknown) => {
  if (!isPlainObject(first) || !isPlainObject(stored)) return first
  const slice = {...first}
  for (const [field, value] of Object.entries(stored)) {
    const isAsExpected = (first[field] ?? null) === null || kindOf(value) === kindOf(first[field])
    if (isAsExpected) slice[field] = value
  }
  // Immer skips frozen objects. Otherwise it would freeze the whole slice at the first change.
  return Object.freeze(slice)
}
