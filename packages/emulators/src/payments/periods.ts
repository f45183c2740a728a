import {Temporal} from 'temporal-polyfill'
import type {Plan} from './paymentRecords.ts'

const toUtcDate = (time: number) =>
  Temporal.Instant.fromEpochMilliseconds(time).toZonedDateTimeISO('UTC')

export const addDays = (time: number, days: number) => toUtcDate(time).add({days}).epochMilliseconds

/** How long a period is. */
export const monthsOf = ({price}: Plan) =>
  (price?.interval === 'year' ? 12 : 1) * (price?.intervalCount ?? 1)

const addMonths = (time: number, months: number) => toUtcDate(time).add({months}).epochMilliseconds

export const addPeriods = (time: number, count: number, plan: Plan) =>
  addMonths(time, monthsOf(plan) * count)

const countMonths = (from: number, to: number) => {
  const [first, last] = [toUtcDate(from), toUtcDate(to)]
  return (last.year - first.year) * 12 + last.month - first.month
}

/** Whether whole months lie between the two: for the 31st, the last day of a short month ends one. */
export const isWholeMonthsAfter = (firstDay: number, time: number) =>
  addMonths(firstDay, countMonths(firstDay, time)) === time

/**
 * The period after the one that ends. Counted from the first day of all, the 31st is the 31st again after
 * a short month. A back end that slept for months asks for the present period alone.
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
