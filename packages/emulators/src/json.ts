/** Whatever reads a value goes down with it: without an end that would stop the process. */
const maxDepth = 40

const [quote, escape, list, record, listEnd, recordEnd] = Array.from('"\\[{]}', sign =>
  sign.charCodeAt(0),
)

/** Looked for in the text: reading one that goes down without end takes seconds. */
function isTooDeep(text: string) {
  let depth = 0
  let isQuoted = false
  for (let index = 0; index < text.length; index += 1) {
    const sign = text.charCodeAt(index)
    if (sign === quote) isQuoted = !isQuoted
    else if (isQuoted) index += sign === escape ? 1 : 0
    else if (sign === list || sign === record) depth += 1
    else if (sign === listEnd || sign === recordEnd) depth -= 1
    if (depth > maxDepth) return true
  }
  return false
}

/** Reads what somebody else has written. */
export function parseJson(text: string): unknown {
  if (isTooDeep(text)) throw new SyntaxError('This is nested too deeply')
  return JSON.parse(text)
}
