import {Temporal} from 'temporal-polyfill'
import type {Plan} from './paymentRecords.ts'

const toUtcDate = (time: number) =>
  Temporal.Instant.fromEpochMilliseconds(time).toZonedDateTimeISO('UTC')

export const addDays = (time: number, days: number) => toUtcDate(time).add({days}).epochMilliseconds

/** The length of a plan's billing period in months. */
export const monthsOf = ({price}: Plan) =>
  (price?.interval === 'year' ? 12 : 1) * (price?.intervalCount ?? 1)

const addMonths = (time: number, months: number) => toUtcDate(time).add({months}).epochMilliseconds

export const addPeriods = (time: number, count: number, plan: Plan) =>
  addMonths(time, monthsOf(plan) * count)

const countMonths = (from: number, to: number) => {
  const [start, end] = [toUtcDate(from), toUtcDate(to)]
  return (end.year - start.year) * 12 + end.month - start.month
}

/**
 * Whether `time` is a whole number of months after `firstDay`. From the 31st, months end on the last day of
 * shorter months.
 */
export const isWholeMonthsAfter = (firstDay: number, time: number) =>
  addMonths(firstDay, countMonths(firstDay, time)) === time

/**
 * The billing period after `end`. Counting from the first day returns to the 31st after a shorter month.
 * Periods that passed while the back end wasn't running are skipped.
 */
export function findNextPeriod(
  {end, firstDay, plan}: {end: number; firstDay: number; plan: Plan},
  now: number,
) {
  let months = countMonths(firstDay, end) + monthsOf(plan)
  while (addMonths(firstDay, months) <= now) months += monthsOf(plan)
  return {
    periodEnd: addMonths(firstDay, months),
    periodStart: addMonths(firstDay, months - monthsOf(plan)),
  }
}
