import {mergeIntoRecord} from './threeWayMerge.ts'

const refusal = 'Somebody else has changed this'

it.each([
  ['a text that nobody else has changed', 'old', 'new', 'old', 'new'],
  ['a text that only somebody else has changed', 'old', 'old', 'theirs', 'theirs'],
  ['a text that both have changed', 'old', 'new', 'theirs', refusal],
  ['a text that both have changed alike', 'old', 'new', 'new', 'new'],
  ['an empty text where nothing stands', '', 'new', undefined, 'new'],
  ['a list of which somebody else took one out', ['a', 'b'], ['a', 'b', 'c'], ['a'], ['a', 'c']],
  ['a list to which both added', ['a'], ['a', 'b'], ['a', 'b', 'c'], ['a', 'b', 'c']],
  ['chosen ones', {a: true, b: true}, {b: true}, {a: true, b: true, c: true}, {b: true, c: true}],
  ['a ticket that somebody else has removed', {a: {name: 'x'}}, {a: {name: 'y'}}, {}, refusal],
  ['no ticket that somebody else has closed', {a: {cap: 1}}, {}, {a: {cap: 1, closed: 1}}, refusal],
])('puts onto the record %s', (_, read, own, current, expected) => {
  const put = () => {
    try {
      return JSON.stringify(mergeIntoRecord({field: own}, {field: read}, {field: current}).field)
    } catch (error) {
      return JSON.stringify(error instanceof Error && error.message)
    }
  }
  expect(put()).toBe(JSON.stringify(expected))
})
