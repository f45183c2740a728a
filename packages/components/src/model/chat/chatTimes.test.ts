import {DAY} from '@/model/time/durations'
import {startTranslations} from '@/translations/startTranslations'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {
  getAbbreviatedLastActivityString,
  isActiveInLastMonth,
  shortenedHumanReadableTimestamp,
} from './chatTimes'

const now = new Date(2026, 5, 15, 0, 30).getTime()
const SECOND = 1000
const HOUR = 3600 * SECOND

beforeAll(() => startTranslations())
beforeEach(() => jest.useFakeTimers({now}))
afterEach(() => jest.useRealTimers())

it.each([
  [-5 * SECOND, 'now'],
  [59 * 60 * SECOND, '59m ago'],
  [59 * 60 * SECOND + 40 * SECOND, '1h ago'],
  [23 * HOUR, '23h ago'],
  [6.6 * DAY, '1w ago'],
  [56 * DAY, '8w ago'],
  [65 * DAY, '2mo ago'],
  [125 * DAY, ''],
  [now, ''],
])('formats %i ms ago as "%s"', (ago, expected) => {
  expect(getAbbreviatedLastActivityString(now, now - ago)).toBe(expected)
})

it.each([
  ['earlier today', new Date(2026, 5, 15, 0, 5), 'Today 12:05 AM'],
  ['half an hour before midnight', new Date(2026, 5, 14, 23, 59), 'Yesterday 11:59 PM'],
  ['six days back', new Date(2026, 5, 9, 9), 'TUE 9:00 AM'],
  ['seven days back', new Date(2026, 5, 8, 9), 'JUN 8, 9:00 AM'],
  ['last year', new Date(2025, 5, 8, 9), 'JUN 8, 2025, 9:00 AM'],
])('formats a time %s', (_, date, expected) => {
  // Some JavaScript engines insert a narrow no-break space before AM.
  const text = shortenedHumanReadableTimestamp(date.getTime()).replaceAll('\u202f', ' ')
  expect(text).toBe(expected)
})

it('in Japanese, puts the weekday before the time', async () => {
  await TranslationEngine.changeLanguage('ja')
  const text = shortenedHumanReadableTimestamp(new Date(2026, 5, 9, 9).getTime())
  await TranslationEngine.changeLanguage('en')
  expect(text).toBe('火曜日 9:00')
})

it('the last month starts at the beginning of a day', () => {
  const start = new Date(2026, 4, 16).getTime()
  expect([isActiveInLastMonth(start), isActiveInLastMonth(start + 1)]).toEqual([false, true])
})
