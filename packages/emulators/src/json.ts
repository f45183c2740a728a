/** Whatever reads a value goes down with it: without an end that would stop the process. */
const deepest = 40

const isDeeper = (value: unknown, left = deepest): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (left === 0 || Object.values(value).some(child => isDeeper(child, left - 1)))

/** Reads what somebody else has written. */
export function parseJson(text: string): unknown {
  const value: unknown = JSON.parse(text)
  if (isDeeper(value)) throw new SyntaxError('This is nested too deeply')
  return value
}
