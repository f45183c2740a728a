import {splitLinks} from '../../../ui/text/splitLinks'

export type TextMarks = {
  isEmphasized?: boolean
  isLink?: boolean
  isStrong?: boolean
  isStruck?: boolean
}
export type MarkedText = TextMarks & {text: string}

export type MarkdownBlock =
  | {blocks: MarkdownBlock[]; type: 'quote'}
  | {items: {blocks: MarkdownBlock[]; mark: string}[]; type: 'list'}
  | {level: number; texts: MarkedText[]; type: 'heading'}
  | {text: string; type: 'code'}
  | {texts: MarkedText[]; type: 'paragraph'}
  | {type: 'rule'}

/** Nobody writes texts that are nested deeper; a made-up one must not exhaust the stack. */
const maxDepth = 8

const withoutHtml = (text: string) =>
  text
    .replace(/<(script|style)\b[^]*?<\/\1\s*>/gi, '')
    .replace(/<!--[^]*?-->/g, '')
    .replace(/<\/?[a-z][a-z\d-]*(?:\s[^<>]*)?\/?>/gi, '')

const marks = new RegExp(
  [
    String.raw`!\[(?<picture>[^\]]*)\]\([^()]*\)`,
    String.raw`\[(?<link>[^\]]+)\]\((?:[^()]|\([^()]*\))*\)`,
    String.raw`<(?<address>[^\s<>]+[:@][^\s<>]+)>`,
    String.raw`\*\*(?=\S)(?<strong>[^]*?\S)\*\*(?!\*)`,
    String.raw`(?<!\w)__(?=\S)(?<strongWord>[^]*?\S)__(?!\w)`,
    String.raw`\*(?=[^\s*])(?<emphasis>[^]*?[^\s*])\*(?!\*)`,
    String.raw`(?<!\w)_(?=[^\s_])(?<emphasisWord>[^]*?[^\s_])_(?!\w)`,
    String.raw`~~(?=\S)(?<struck>[^]*?\S)~~`,
  ].join('|'),
  'g',
)

const readPlainText = (text: string, style: TextMarks): MarkedText[] =>
  style.isLink
    ? [{...style, text}]
    : splitLinks(text).map(piece => ({
        ...style,
        ...(piece.link && {isLink: true}),
        text: piece.text,
      }))

const readText = (text: string, style: TextMarks = {}, depth = 0): MarkedText[] => {
  const texts: MarkedText[] = []
  let end = 0
  for (const match of depth < maxDepth ? text.matchAll(marks) : []) {
    texts.push(...readPlainText(text.slice(end, match.index), style))
    end = match.index + match[0].length
    const found = match.groups ?? {}
    const strong = found.strong ?? found.strongWord
    const emphasis = found.emphasis ?? found.emphasisWord
    const link = found.link ?? found.address
    const addMarked = (inner: string, added: TextMarks) =>
      texts.push(...readText(inner, {...style, ...added}, depth + 1))
    if (strong) addMarked(strong, {isStrong: true})
    else if (emphasis) addMarked(emphasis, {isEmphasized: true})
    else if (link) addMarked(link, {isLink: true})
    else if (found.struck) addMarked(found.struck, {isStruck: true})
    // An item has a picture of its own; one in its text is told in words.
    else if (found.picture) texts.push({...style, text: found.picture})
  }
  texts.push(...readPlainText(text.slice(end), style))
  return texts.filter(({text: shown}) => shown !== '')
}

const headingLine = /^ {0,3}(#{1,6})(?:\s+(.*?))?(?:\s+#+)?\s*$/
const ruleLine = /^ {0,3}([-*_])(?:\s*\1){2,}\s*$/
const quoteLine = /^ {0,3}> ?/
const itemLine = /^( {0,3}([-+*]|\d{1,9}[.)]) +)(?=\S)/
const codeLine = /^(?: {4}|\t)/

const isBlank = (line: string) => line.trim() === ''
const startsBlock = (line: string) =>
  [headingLine, ruleLine, quoteLine, itemLine].some(start => start.test(line))

const countWhile = (lines: string[], holds: (line: string) => boolean) => {
  const count = lines.findIndex(line => !holds(line))
  return count < 0 ? lines.length : count
}

/** An item goes on with the lines that are indented as far as its text. */
const readList = (lines: string[], depth: number) => {
  const items: {lines: string[]; mark: string}[] = []
  let indent = ''
  let length = 0
  for (; length < lines.length; length++) {
    const line = lines[length]
    const start = line.match(itemLine)
    const item = items.at(-1)
    if (item && (isBlank(line) || line.startsWith(indent))) {
      item.lines.push(line.slice(indent.length))
    } else if (start) {
      items.push({lines: [line.slice(start[1].length)], mark: start[2]})
      indent = ' '.repeat(start[1].length)
    } else break
  }
  const block: MarkdownBlock = {
    items: items.map(item => ({blocks: readBlocks(item.lines, depth + 1), mark: item.mark})),
    type: 'list',
  }
  return {block, length}
}

const readBlock = (lines: string[], depth: number): {block: MarkdownBlock; length: number} => {
  const [line] = lines
  const heading = line.match(headingLine)
  if (heading) {
    const texts = readText(heading[2] ?? '')
    return {block: {level: heading[1].length, texts, type: 'heading'}, length: 1}
  }
  if (ruleLine.test(line)) return {block: {type: 'rule'}, length: 1}
  if (codeLine.test(line)) {
    const length = countWhile(lines, codeText => codeLine.test(codeText))
    const text = lines
      .slice(0, length)
      .map(codeText => codeText.replace(codeLine, ''))
      .join('\n')
    return {block: {text, type: 'code'}, length}
  }
  if (quoteLine.test(line) && depth < maxDepth) {
    const length = countWhile(lines, quoted => quoteLine.test(quoted))
    const quoted = lines.slice(0, length).map(quotedLine => quotedLine.replace(quoteLine, ''))
    return {block: {blocks: readBlocks(quoted, depth + 1), type: 'quote'}, length}
  }
  if (itemLine.test(line) && depth < maxDepth) return readList(lines, depth)

  const length = 1 + countWhile(lines.slice(1), next => !isBlank(next) && !startsBlock(next))
  const text = lines.slice(0, length).map(part => part.trim())
  return {block: {texts: readText(text.join('\n')), type: 'paragraph'}, length}
}

const readBlocks = (lines: string[], depth = 0): MarkdownBlock[] => {
  const blocks: MarkdownBlock[] = []
  let place = 0
  while (place < lines.length) {
    if (isBlank(lines[place])) place += 1
    else {
      const {block, length} = readBlock(lines.slice(place), depth)
      blocks.push(block)
      place += length
    }
  }
  return blocks
}

/**
 * Reads the Markdown of the feed: headings, quotes, lists, rules, indented code, emphasis and links.
 * Backticks, entities, escapes, fences and tables are plain text here, and raw HTML is left out.
 */
export const parseMarkdown = (markdown: string) => readBlocks(withoutHtml(markdown).split(/\r?\n/))
