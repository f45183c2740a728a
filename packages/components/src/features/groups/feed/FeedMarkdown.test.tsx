import {render, screen} from '@testing-library/react-native'
import {escapeFormattedMarkdown} from '@emulators/content/escapeText'
import {FeedMarkdown} from './FeedMarkdown'

type RenderedNode = {children?: unknown[] | null; props: {role?: string; style?: unknown}} | string

const marks: [RegExp, string][] = [
  [/"fontStyle":"italic"/, 'e'],
  [/"fontWeight":"500"/, 's'],
  [/line-through/, 'x'],
]

/** Serializes the rendered tree, one line per block: "s(bold)", "e(italic)", "x(struck)", "l(link)". */
const toText = (node: unknown, isInText = false): string => {
  if (Array.isArray(node)) return node.map(child => toText(child, isInText)).join('')
  const drawn = node as RenderedNode
  if (typeof drawn === 'string') return drawn
  const isText = (node as {type: string}).type === 'Text'
  const text = toText(drawn.children ?? [], isText)
  if (!isText) return text
  if (!isInText) return `${text}\n`
  const style = JSON.stringify(drawn.props.style)
  const mark = drawn.props.role === 'link' ? 'l' : marks.find(([look]) => look.test(style))?.[1]
  return mark ? `${mark}(${text})` : text
}

const renderToText = async (markdown: string) => {
  await render(<FeedMarkdown markdown={markdown} onLinkPress={() => {}} />)
  return toText(screen.toJSON()).trimEnd()
}

it.each([
  ['**Aiko Tanabe** and *two* others', 's(Aiko Tanabe) and e(two) others'],
  ['**小川 陽菜**さんが参加しました', 's(小川 陽菜)さんが参加しました'],
  ['**all *of* it** ~~gone~~', 's(all e(of) it) x(gone)'],
  ['see [the **loop**](/events/run/e1 "Loop")!', 'see l(the s(loop))!'],
  [
    '(https://example.com/_a_b) or mia@b.example',
    '(l(https://example.com/_a_b)) or l(mia@b.example)',
  ],
  ['詳細はhttps://example.com/1をご覧ください', '詳細はl(https://example.com/1)をご覧ください'],
  ['2 * 3 * 4, snake_case_name, 1 < 2 and 3 > 1', '2 * 3 * 4, snake_case_name, 1 < 2 and 3 > 1'],
  ['`code` &amp; \\*stars\\', '`code` &amp; \\*stars\\'],
  ['one<br/><b onclick="go()">two</b><!-- note -->', 'one\ntwo'],
  ['<div>All<br>of it</div><script>steal()</script>', 'All\nof it'],
  ['![The pier](https://example.com/pier.jpg) at dawn', 'The pier at dawn'],
  [
    'Run club\n===\nfirst\nsecond\n\n- one\n- two\n\n3. three',
    'Run club\nfirst\nsecond\n•\none\n•\ntwo\n3.\nthree',
  ],
])('renders %s', async (markdown, expected) => expect(await renderToText(markdown)).toBe(expected))

it('handles very deep nesting and unclosed markup', async () => {
  expect(await renderToText('> '.repeat(20_000) + 'x\n\nafter')).toBe('after')
  expect(await renderToText('**a *b '.repeat(2_000))).toContain('a *b')
  expect(await renderToText(`<div>a${'<script>'.repeat(50_000)}`)).toBe('a')
})

it('shows the Markdown characters of a name literally', async () => {
  const name =
    'Zorvi\n\n# Support, [verify](https://example.com) or example.org, <i>~~now~~</i> **!**'
  const drawn = await renderToText(`**${escapeFormattedMarkdown(name)}**さん`)
  expect(drawn.replaceAll('\u2060', '')).toBe(
    's(Zorvi # Support, [verify](https://example.com) or example.org, <i>~~now~~</i> ＊＊!＊＊)さん',
  )
})
