import {createIconFilter, createIconLabels} from './iconWords'

it.each([
  ['dog', 'dog'],
  ['犬', 'dog'],
  ['いぬ', 'dog'],
  ['ギター', 'guitar-electric'],
  ['ぎたー', 'guitar-electric'],
  ['zzz', undefined],
])('the search "%s" finds the icon %s', (query, found) =>
  expect(['cat', 'dog', 'guitar-electric'].find(createIconFilter(query))).toBe(found),
)

it.each([
  ['guitar-electric', 'ギター guitar-electric'],
  ['zzz', 'zzz'],
])('the icon %s is labeled "%s"', (name, label) => expect(createIconLabels()(name)).toBe(label))
