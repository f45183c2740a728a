import {findHighlight} from './highlight'

const line = (texts: string[], search: string) => {
  const found = findHighlight(texts, search)
  return found && `${found.before}[${found.match}]${found.after}`
}
const long = 'a'.repeat(30)

it.each([
  [
    'a short text whole',
    ['Loves trail runs and good food'],
    'run',
    'Loves trail [run]s and good food',
  ],
  ['the end of a long start', [`${long}xyz`], 'xyz', `…${'a'.repeat(15)}[xyz]`],
  [
    'no more than a line',
    [`${'a'.repeat(20)}${'b'.repeat(25)}!`],
    'b'.repeat(25),
    `${'a'.repeat(20)}[${'b'.repeat(25)}]…`,
  ],
  ['the first text that fits', ['Tea', 'Café at ten', 'cafe'], 'CAFE', '[Café] at ten'],
  ['the Japanese word as it is written', ['朝のランニング'], 'ランニング', '朝の[ランニング]'],
  ['nothing that is not there', ['Tea'], 'coffee', null],
  ['nothing without a search', ['Tea'], ' ', null],
])('shows %s', (_, texts, search, expected) => expect(line(texts, search)).toBe(expected))
