import {findHighlight} from './highlight'

const highlight = (texts: string[], search: string) => {
  const found = findHighlight(texts, search)
  return found && `${found.before}[${found.match}]${found.after}`
}
const long = 'a'.repeat(30)

it.each([
  [
    'a short text in full',
    ['Loves trail runs and good food'],
    'run',
    'Loves trail [run]s and good food',
  ],
  ['the end of a long text before the match', [`${long}xyz`], 'xyz', `…${'a'.repeat(15)}[xyz]`],
  [
    'at most one line',
    [`${'a'.repeat(20)}${'b'.repeat(25)}!`],
    'b'.repeat(25),
    `${'a'.repeat(20)}[${'b'.repeat(25)}]…`,
  ],
  ['the first matching text', ['Tea', 'Café at ten', 'cafe'], 'CAFE', '[Café] at ten'],
  ['a match of another length', ['The Straße 5 loop'], 'strasse', 'The [Straße] 5 loop'],
  ['a match in Japanese', ['朝のランニング'], 'ランニング', '朝の[ランニング]'],
  ['nothing without a match', ['Tea'], 'coffee', null],
  ['nothing without a search', ['Tea'], ' ', null],
])('shows %s', (_, texts, search, expected) => expect(highlight(texts, search)).toBe(expected))
