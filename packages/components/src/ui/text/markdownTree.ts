import MarkdownIt, {type Token} from 'markdown-it'
import {LinkFinder} from './splitLinks'

export type MarkdownNode = {
  children: MarkdownNode[]
  content: string
  /** Number of an item in an ordered list, with its dot: "2." */
  count?: string
  tag: string
  type: string
}

type MarkdownParserOptions = {
  /** markdown-it rules to disable: their syntax stays plain text. */
  disabled: string[]
  html?: boolean
  linkify?: boolean
}

/** Converts markdown-it's flat list of tokens to a tree. */
const buildTree = (tokens: Token[]) => {
  const roots: MarkdownNode[] = []
  const open = [roots]
  for (const {children, content, info, markup, nesting, tag, type} of tokens) {
    const siblings = open.at(-1) ?? roots
    if (type === 'inline') siblings.push(...buildTree(children ?? []))
    else if (nesting < 0) open.pop()
    else {
      const node: MarkdownNode = {children: [], content, tag, type: type.replace(/_open$/, '')}
      if (type === 'list_item_open' && info) node.count = info + markup
      siblings.push(node)
      if (nesting > 0) open.push(node.children)
    }
  }
  return roots
}

const createParser = ({disabled, ...options}: MarkdownParserOptions) => {
  const parser = new MarkdownIt(options).disable(disabled)
  parser.linkify = new LinkFinder()
  return parser
}

/** Creating a parser is slow, so it is created for the first text. */
export const createMarkdownParser = (options: MarkdownParserOptions) => {
  let parser: ReturnType<typeof createParser> | undefined
  return (text: string) => buildTree((parser ??= createParser(options)).parse(text, {}))
}
