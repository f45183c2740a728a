/** Whatever reads a value goes down with it: without an end that would stop the process. */
const deepest = 40

/** Looked for in the text: reading one that goes down without end takes seconds. */
function isDeep(text: string) {
  let depth = 0
  let isQuoted = false
  for (let index = 0; index < text.length; index += 1) {
    const sign = text[index]
    if (sign === '"') isQuoted = !isQuoted
    else if (isQuoted) index += sign === '\\' ? 1 : 0
    else if (sign === '[' || sign === '{') depth += 1
    else if (sign === ']' || sign === '}') depth -= 1
    if (depth > deepest) return true
  }
  return false
}

/** Reads what somebody else has written. */
export function parseJson(text: string): unknown {
  if (isDeep(text)) throw new SyntaxError('This is nested too deeply')
  return JSON.parse(text)
}
