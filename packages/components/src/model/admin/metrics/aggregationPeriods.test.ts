/*
 * Checks every period against one fixed moment, 31 March 2026 at 9:00 local time, a day that has
 * no counterpart in February.
 */
import {AggregationPeriod, getAggregationPeriodDates} from './aggregationPeriods'

/**
 * Takes months from 1 to 12, while Date counts them from 0.
 */
const at = (...date: [number, number, number, number?]) => {
  const [year, month, day, hour = 0] = date
  return new Date(year, month - 1, day, hour).getTime()
}
/**
 * The last millisecond of a day. Date rolls 29 February 2026 over to 1 March, so month ends need
 * no special case.
 */
const endOf = (year: number, month: number, day: number) => at(year, month, day + 1) - 1

const {LAST_MONTH, LAST_YEAR, NONE, PAST_28_DAYS, PAST_7_DAYS, THIS_MONTH, THIS_YEAR} =
  AggregationPeriod

it.each([
  [PAST_7_DAYS, at(2026, 3, 17, 9), at(2026, 3, 24, 9), Infinity],
  [PAST_28_DAYS, at(2026, 2, 3, 9), at(2026, 3, 3, 9), Infinity],
  // One month before 31 March is 28 February.
  [THIS_MONTH, at(2026, 2, 1), at(2026, 3, 1), Infinity],
  [LAST_MONTH, at(2026, 1, 1), at(2026, 2, 1), endOf(2026, 2, 28)],
  [THIS_YEAR, at(2025, 1, 1), at(2026, 1, 1), Infinity],
  [LAST_YEAR, at(2024, 1, 1), at(2025, 1, 1), endOf(2025, 12, 31)],
  [NONE, 0, 0, Infinity],
])('returns the limits of period %s on 31 March', (period, previous, start, end) => {
  expect(getAggregationPeriodDates(period, at(2026, 3, 31, 9))).toEqual({
    periodEnd: end,
    periodStart: start,
    previousPeriodStart: previous,
  })
})
