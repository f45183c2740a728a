import {Temporal} from 'temporal-polyfill'
import type {Plan} from './paymentRecords.ts'

const onCalendar = (time: number) =>
  Temporal.Instant.fromEpochMilliseconds(time).toZonedDateTimeISO('UTC')

export const addDays = (time: number, days: number) =>
  onCalendar(time).add({days}).epochMilliseconds

/** How long a period is. */
export const monthsOf = ({price}: Plan) =>
  (price?.interval === 'year' ? 12 : 1) * (price?.intervalCount ?? 1)

/** Counted from the first day: after a short month the 31st is the 31st again. */
export const addPeriods = (firstDay: number, count: number, plan: Plan) =>
  onCalendar(firstDay).add({months: monthsOf(plan) * count}).epochMilliseconds
