/** Validates a value from a client, which can have any type. */
export type Check = (value: unknown) => boolean

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const isFlag: Check = value => typeof value === 'boolean'
export const isText = (value: unknown): value is string => typeof value === 'string'
export const isNumber: Check = value => Number.isFinite(value)

/** For keys chosen by clients: Firebase clients read an object with numeric keys as an array with gaps. */
export const isNumericKey = (key: string) => /^\d+$/.test(key)

/** Returns the fields of a request that are strings. */
export const textsOf = (given: unknown): Record<string, string> =>
  Object.fromEntries(
    Object.entries(isRecord(given) ? given : {}).flatMap(([name, value]) =>
      isText(value) ? [[name, value]] : [],
    ),
  )

/** Checks every value of an object. Doesn't accept arrays. */
export const isRecordOf =
  (check: Check): Check =>
  value =>
    isRecord(value) && Object.values(value).every(check)
