import {findEventBucket} from './eventBuckets'

const zone = 'America/New_York'
/** Late in the evening in that zone. */
const now = Date.parse('2026-06-10T23:30:00-04:00')

it.each([
  ['inProgress', '2026-06-10T23:00:00-04:00'],
  ['inNextWeek', '2026-06-11T00:00:00-04:00'],
  ['inNextWeek', '2026-06-16T23:59:00-04:00'],
  ['inNextMonth', '2026-06-17T00:00:00-04:00'],
  ['moreThanOneMonth', '2026-07-10T00:00:00-04:00'],
  ['past', '2026-06-08T12:00:00-04:00'],
])('puts into %s an event that starts at %s', (bucket, start) =>
  expect(findEventBucket({timestamp: Date.parse(start), timezone: zone}, now)).toBe(bucket),
)
