import {isTipDue} from './isTipDue'

const week = 604_800_000
const now = 10 * week
const weekly = {enabled: true, maxImpressions: 4, minMsBetweenImpressions: week}

it.each([
  ['shows a tip that was never closed', weekly, {}, true],
  [
    'shows again a week after the third dismissal',
    weekly,
    {count: 3, lastTimestamp: now - week - 1},
    true,
  ],
  ['is hidden within the week', weekly, {count: 3, lastTimestamp: now - week}, false],
  ['is hidden after the last allowed dismissal', weekly, {count: 4, lastTimestamp: 0}, false],
  ['is hidden until the counters have loaded', weekly, undefined, false],
  ['shows without limits', {enabled: true, maxImpressions: null}, undefined, true],
  ['is hidden if no limit is given', {enabled: true}, {}, false],
  ['is hidden when disabled', {...weekly, enabled: false}, {}, false],
])('%s', (_, limits, counter, expected) => {
  expect(isTipDue(limits, counter, now)).toBe(expected)
})
