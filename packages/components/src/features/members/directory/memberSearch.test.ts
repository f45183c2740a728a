import {searchMembers} from './memberSearch'

const members = [
  {aboutMe: 'Café au lait', fullName: 'Zoë Papadakis', id: 'zoe', interests: 'Trail\nbread'},
  {fullName: '原田美咲', id: 'misaki', interests: 'ガーデニング'},
  {fullName: 'Kim', hidden: true, id: 'kim', interests: '달리기'},
  {fullName: 'Ben Okafor (Obi)', id: 'ben'},
  {id: 'nameless'},
]
const sources = {
  answers: {ben: {route: {valueString: 'The Lighthouse loop'}}},
  profiles: {ben: {bio: 'Half marathons'}},
}

it.each([
  ['an empty search', ' ', 'zoe misaki ben'],
  ['a name without its accent', 'zoe', 'zoe'],
  ['a nickname in brackets', 'obi', 'ben'],
  ['an accented word', 'cafe', 'zoe'],
  ['a word of a later line', 'BREAD', 'zoe'],
  ['voiced kana', 'ガーデ', 'misaki'],
  ['Japanese within a sentence', '美咲', 'misaki'],
  ['a hidden member’s Hangul', '달리', 'kim'],
  ['an answer', 'lighth', 'ben'],
  ['a profile', 'marathon', 'ben'],
  ['the inside of a word', 'kafor', ''],
  ['the beginning of a whole name', 'ben ok', 'ben'],
  ['two words out of a text', 'half marathons', ''],
])('%s finds the expected members', (_, search, expected) => {
  const found = searchMembers(members, search, sources)
  expect(found.map(({id}) => id).join(' ')).toBe(expected)
})
