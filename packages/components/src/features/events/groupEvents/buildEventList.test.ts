import type {EventRecord} from '@/model/events/eventRecords'
import {HOUR} from '@/model/time/durations'
import {startTranslations} from '@/translations/startTranslations'
import {buildEventList, findRowOfTime} from './buildEventList'

beforeAll(() => startTranslations())

/** Noon in the device's time zone. */
const now = new Date(2026, 5, 10, 12).getTime()

// Labels include the year if it isn't the current one.
beforeEach(() => {
  jest.useFakeTimers({now})
})
afterEach(() => {
  jest.useRealTimers()
})

const event = (eventId: string, hours: number, fields: EventRecord = {}): EventRecord => {
  const timestamp = now + hours * HOUR
  return {eventId, name: eventId, timestamp, timestampEnd: timestamp + HOUR, ...fields}
}

const build = (
  events: EventRecord[],
  {
    olderEvents = [],
    pendingCount = 0,
    searchText = '',
  }: {
    olderEvents?: EventRecord[]
    pendingCount?: number
    searchText?: string
  } = {},
) => {
  const pages = [{events}, {events: olderEvents}]
  const list = buildEventList({pages, pendingCount, searchText}, now)
  const rows = list.items.map(item => {
    if (item.kind === 'section') return `# ${item.section}`
    if (item.kind === 'day') return item.label
    return item.kind === 'event' ? item.eventId : item.kind
  })
  return {...list, opensAt: rows[list.defaultScrollIndex], rows}
}

const yesterday = event('yesterday', -24)
const running = event('running', -0.5)
const tonight = event('tonight', 8)
const tomorrow = event('tomorrow', 24)

it('lists past, pending, current and upcoming events, and opens at the current ones', () => {
  const {opensAt, rows, stickyIndices} = build([yesterday, running, tonight, tomorrow], {
    pendingCount: 2,
  })
  expect(rows).toEqual([
    'listHeader',
    '# past',
    'Tuesday, Jun 9',
    'yesterday',
    '# pending',
    'pendingList',
    '# now',
    'running',
    '# upcoming',
    'Wednesday, Jun 10',
    'tonight',
    'Thursday, Jun 11',
    'tomorrow',
  ])
  expect(stickyIndices.map(index => rows[index])).toEqual([
    '# past',
    '# pending',
    '# now',
    '# upcoming',
  ])
  expect(opensAt).toBe('# now')
})

it.each([
  ['the upcoming events', [yesterday, tomorrow], '# upcoming'],
  ['the last day if all events are past', [event('earlier', -72), yesterday], 'Tuesday, Jun 9'],
  ['the top of an empty list', [], 'listHeader'],
])('opens at %s', (_, events, expected) => expect(build(events).opensAt).toBe(expected))

it('labels today only once if it has past and upcoming events', () => {
  expect(build([event('breakfast', -4), tonight, tomorrow]).rows).toEqual([
    'listHeader',
    '# past',
    'Wednesday, Jun 10',
    'breakfast',
    '# upcoming',
    'tonight',
    'Thursday, Jun 11',
    'tomorrow',
  ])
})

it('assumes three hours for an event without an end', () => {
  const open = (hours: number) => event('open', hours, {timestampEnd: undefined})
  expect(build([open(-2)]).rows).toContain('# now')
  expect(build([open(-4)]).rows).toContain('# past')
})

it('lists an event of two pages once, at its place in the older page', () => {
  const border = event('border', -48)
  const {rows} = build([border, yesterday], {olderEvents: [event('first', -72), border]})
  expect(rows.filter(row => row === 'border')).toHaveLength(1)
  expect(rows.indexOf('first')).toBeLessThan(rows.indexOf('border'))
})

it('ignores case and accents in searches, and hides pending events', () => {
  const cafe = event('cafe', 1, {name: 'Café Run'})
  const {rows} = build([cafe, tonight], {pendingCount: 1, searchText: ' CAFE'})
  expect(rows).toEqual(['listHeader', '# upcoming', 'Wednesday, Jun 10', 'cafe'])
  expect(build([cafe], {searchText: 'swim'}).rows).toEqual(['listHeader'])
})

it.each([
  ['the day of the next event', now, 'Wednesday, Jun 10'],
  ['the last day if there is no later event', now + 72 * HOUR, 'Thursday, Jun 11'],
])('scrolls for a selected time to %s', (_, time, expected) => {
  const {items, rows} = build([yesterday, tonight, tomorrow])
  expect(rows[findRowOfTime(items, time)]).toBe(expected)
})
