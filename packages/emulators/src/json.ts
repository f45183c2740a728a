/** Limits recursion: functions that walk through a deeper value would overflow the stack. */
const maxDepth = 40

const [quote, escape, list, record, listEnd, recordEnd] = Array.from('"\\[{]}', sign =>
  sign.charCodeAt(0),
)

/** Scans the text, because `JSON.parse` takes seconds for extremely nested values. */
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

/** Parses JSON from an untrusted source. */
export function parseJson(text: string): unknown {
  if (isTooDeep(text)) throw new SyntaxError('This is nested too deeply')
  return JSON.parse(text)
}
