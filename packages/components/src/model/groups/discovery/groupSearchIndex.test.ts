import {buildSearchIndex, searchIndex} from './groupSearchIndex'

const index = buildSearchIndex({
  a: {communityName: 'Café Club', locationName: 'Pier', marketplaceName: '', memberCount: 3},
  b: {communityName: 'Late cafe', marketplaceName: 'Harbour', locationName: 'Pier'},
  c: {communityName: 'Runners', memberCount: 40},
  d: {communityName: 'Small café', memberCount: 3},
  e: {description: 'Without a name', memberCount: 90},
})

it.each([
  ['cafe', ['Café Club', 'Small café', 'Late cafe']],
  ['cafe-club', ['Café Club']],
  [' CAFÉ', ['Café Club', 'Small café', 'Late cafe']],
  [' ', ['Runners', 'Café Club', 'Small café', 'Late cafe']],
  ['garden', []],
])('finds groups by "%s", the largest first', (text, names) => {
  expect(searchIndex(index, text).map(({communityName}) => communityName)).toEqual(names)
})

it('shows the marketplace as the location if there is one', () => {
  expect(searchIndex(index, 'cafe').map(({locationName}) => locationName)).toEqual([
    'Pier',
    '',
    'Harbour',
  ])
})
