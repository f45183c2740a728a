import {isTipDue} from './isTipDue'

const week = 604_800_000
const now = 10 * week
const weekly = {enabled: true, maxImpressions: 4, minMsBetweenImpressions: week}

it.each([
  ['a tip never closed', weekly, {}, true],
  ['a week after the third closing', weekly, {count: 3, lastTimestamp: now - week - 1}, true],
  ['within the week', weekly, {count: 3, lastTimestamp: now - week}, false],
  ['after the last closing', weekly, {count: 4, lastTimestamp: 0}, false],
  ['before the counters are known', weekly, undefined, false],
  ['without limits', {enabled: true, maxImpressions: null}, undefined, true],
  ['without a stated limit', {enabled: true}, {}, false],
  ['when switched off', {...weekly, enabled: false}, {}, false],
])('%s', (_, limits, counter, expected) => {
  expect(isTipDue(limits, counter, now)).toBe(expected)
})
