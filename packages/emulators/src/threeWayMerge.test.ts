import {mergeIntoRecord} from './threeWayMerge.ts'

const conflict = 'Another user has changed this'

it.each([
  ['takes the own text when nobody else has changed it', 'old', 'new', 'old', 'new'],
  ['keeps a text that only another user has changed', 'old', 'old', 'theirs', 'theirs'],
  ['reports a conflict when both have changed a text', 'old', 'new', 'theirs', conflict],
  ['accepts the same change by both', 'old', 'new', 'new', 'new'],
  ['treats an empty text and a missing value as equal', '', 'new', undefined, 'new'],
  ['merges an addition with a removal', ['a', 'b'], ['a', 'b', 'c'], ['a'], ['a', 'c']],
  ['merges additions by both', ['a'], ['a', 'b'], ['a', 'b', 'c'], ['a', 'b', 'c']],
  ['merges flags', {a: true, b: true}, {b: true}, {a: true, b: true, c: true}, {b: true, c: true}],
  [
    'reports a conflict for an entry removed by another',
    {a: {n: 'x'}},
    {a: {n: 'y'}},
    {},
    conflict,
  ],
  [
    'doesn’t remove an entry that another has changed',
    {a: {n: 1}},
    {},
    {a: {n: 1, m: 1}},
    conflict,
  ],
])('%s', (_, base, own, current, expected) => {
  const merge = () => {
    try {
      return JSON.stringify(mergeIntoRecord({field: own}, {field: base}, {field: current}).field)
    } catch (error) {
      return JSON.stringify(error instanceof Error && error.message)
    }
  }
  expect(merge()).toBe(JSON.stringify(expected))
})
