import {Temporal} from 'temporal-polyfill'
import type {Plan} from './paymentRecords.ts'

const onCalendar = (time: number) =>
  Temporal.Instant.fromEpochMilliseconds(time).toZonedDateTimeISO('UTC')

/** Longer than any trial, and still on the calendar. */
const mostDays = 36_500

export const addDays = (time: number, days: number) =>
  onCalendar(time).add({days: Math.min(days, mostDays)}).epochMilliseconds

/** Counted from the first day: after a short month the 31st is the 31st again. */
export const addPeriods = (firstDay: number, count: number, {price}: Plan) => {
  const months = (price?.interval === 'year' ? 12 : 1) * (price?.intervalCount ?? 1)
  return onCalendar(firstDay).add({months: months * count}).epochMilliseconds
}
