import {type MarkdownBlock, type MarkedText, parseMarkdown} from './parseMarkdown'

const letters = {isEmphasized: 'e', isLink: 'l', isStrong: 's', isStruck: 'x'}

/** Writes each marked piece as its marks and its text: "s(bold)". */
const written = (texts: MarkedText[]) =>
  texts
    .map(({text, ...marks}) => {
      const names = Object.keys(marks).map(mark => letters[mark as keyof typeof letters])
      return names.length ? `${names.sort().join('')}(${text})` : text
    })
    .join('')

const outline = (blocks: MarkdownBlock[]): unknown[] =>
  blocks.map(block => {
    if (block.type === 'paragraph') return written(block.texts)
    if (block.type === 'heading') return [block.level, written(block.texts)]
    if (block.type === 'quote') return {quote: outline(block.blocks)}
    if (block.type === 'list') {
      return block.items.map(item => [item.mark, ...outline(item.blocks)])
    }
    return block
  })

it.each([
  ['**Aiko Tanabe** and *two* others', 's(Aiko Tanabe) and e(two) others'],
  ['**小川 陽菜**さんが参加しました', 's(小川 陽菜)さんが参加しました'],
  ['**all *of* it** ~~gone~~ ***both***', 's(all )es(of)s( it) x(gone) es(both)'],
  ['see [the **loop**](/events/run/e1 "Loop")!', 'see l(the )ls(loop)!'],
  ['a page (https://example.com/a_b_c) and <mailto:a@b.example>', null],
  ['2 * 3 * 4, snake_case_name, 1 < 2 and 3 > 1', '2 * 3 * 4, snake_case_name, 1 < 2 and 3 > 1'],
  ['`code` &amp; \\*stars\\', '`code` &amp; \\*stars\\'],
  ['<b onclick="go()">Hello</b><script>steal()</script> <!-- note -->all<br/>', 'Hello all'],
  ['![The pier](https://example.com/pier.jpg) at dawn', 'The pier at dawn'],
])('reads %s', (markdown, expected) => {
  expect(outline(parseMarkdown(markdown))).toEqual([
    expected ?? 'a page (l(https://example.com/a_b_c)) and l(mailto:a@b.example)',
  ])
})

it('tells headings, rules, quotes, lists and code apart', () => {
  const markdown = `# Run **club** #
first line
second line

- one
  more of one
  1. inner
- two

> quoted
> - within

***
    let a = 1
      let b = 2`
  expect(outline(parseMarkdown(markdown))).toEqual([
    [1, 'Run s(club)'],
    'first line\nsecond line',
    [
      ['-', 'one\nmore of one', [['1.', 'inner']]],
      ['-', 'two'],
    ],
    {quote: ['quoted', [['-', 'within']]]},
    {type: 'rule'},
    {text: 'let a = 1\n  let b = 2', type: 'code'},
  ])
})

it('survives texts that are nested without end', () => {
  expect(parseMarkdown('> '.repeat(20_000))).toHaveLength(1)
  expect(parseMarkdown('- '.repeat(20_000) + 'x')).toHaveLength(1)
  expect(parseMarkdown('**a *b '.repeat(2_000))).toHaveLength(1)
})
