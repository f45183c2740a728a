import {Temporal} from 'temporal-polyfill'
import {deviceTimezone, getChangedTimezone} from './deviceTimezone'

/**
 * All date arithmetic. Times are milliseconds since the epoch. Days, weeks and months are those of
 * the given time zone, or of the device's. A day may last 23 or 25 hours.
 */

/** A local date and time; months count from 1. */
export type ClockTime = {day: number; hour: number; minute: number; month: number; year: number}

const knownZones = new Map<string, boolean>()

const isKnownZone = (zone: string) => {
  let isKnown = knownZones.get(zone)
  if (isKnown === undefined) {
    try {
      Temporal.Instant.fromEpochMilliseconds(0).toZonedDateTimeISO(zone)
      isKnown = true
    } catch {
      isKnown = false
    }
    knownZones.set(zone, isKnown)
  }
  return isKnown
}

/** The given time zone, or the device's if it is missing or unknown. */
export const zoneOrDevice = (zone?: string | null) =>
  zone && isKnownZone(zone) ? zone : deviceTimezone()

const inZone = (time: number, zone?: string | null) =>
  Temporal.Instant.fromEpochMilliseconds(Math.trunc(time)).toZonedDateTimeISO(zoneOrDevice(zone))

/** A time zone may have several names, such as Asia/Kolkata and Asia/Calcutta. */
export const isSameZone = (one?: string | null, other?: string | null) =>
  zoneOrDevice(one) === zoneOrDevice(other) || inZone(0, one).equals(inZone(0, other))

/**
 * Uses `Date` for the device's time zone: lists call this thousands of times, and Temporal is much
 * slower.
 */
export const startOfDay = (time: number, zone?: string | null) => {
  const named = zone || getChangedTimezone()
  return named
    ? inZone(time, named).startOfDay().epochMilliseconds
    : new Date(time).setHours(0, 0, 0, 0)
}

export const startOfMonth = (time: number, zone?: string | null) =>
  inZone(time, zone).with({day: 1}).startOfDay().epochMilliseconds

export const startOfYear = (time: number, zone?: string | null) =>
  inZone(time, zone).with({day: 1, month: 1}).startOfDay().epochMilliseconds

export const isSameDay = (one: number, other: number, zone?: string | null) =>
  startOfDay(one, zone) === startOfDay(other, zone)

/** The same time of day on another day; negative numbers go back. */
export const addDays = (time: number, days: number, zone?: string | null) =>
  inZone(time, zone).add({days}).epochMilliseconds

/** Uses the last day if the resulting month is too short. */
export const addMonths = (time: number, months: number, zone?: string | null) =>
  inZone(time, zone).add({months}).epochMilliseconds

/** The number of midnights between two times; negative if the second is on an earlier day. */
export const daysBetween = (from: number, to: number, zone?: string | null) =>
  inZone(from, zone).toPlainDate().until(inZone(to, zone).toPlainDate()).days

/** The number of days, weeks or months between two times, with a fraction. */
export const countUnits = (
  from: number,
  to: number,
  unit: 'days' | 'months' | 'weeks',
  zone?: string | null,
) =>
  inZone(from, zone)
    .until(inZone(to, zone))
    .total({relativeTo: inZone(from, zone), unit})

/** The day as "2026-12-15". */
export const dayText = (time: number, zone?: string | null) => {
  const named = zone || getChangedTimezone()
  if (named) return inZone(time, named).toPlainDate().toString()
  const date = new Date(time)
  const twoDigits = (number: number) => String(number).padStart(2, '0')
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
}

/** The start of a day given as "2026-12-15". */
export const startOfDayText = (day: string, zone?: string | null) =>
  Temporal.PlainDate.from(day).toZonedDateTime(zoneOrDevice(zone)).epochMilliseconds

export const toClockTime = (time: number, zone?: string | null): ClockTime => {
  const {day, hour, minute, month, year} = inZone(time, zone)
  return {day, hour, minute, month, year}
}

/**
 * A time that daylight saving skips becomes an hour later. Of a time that occurs twice, the first
 * is used unless `isSecond` is set.
 */
export const fromClockTime = (
  clock: ClockTime,
  zone?: string | null,
  {isSecond = false}: {isSecond?: boolean} = {},
) =>
  Temporal.PlainDateTime.from(clock).toZonedDateTime(zoneOrDevice(zone), {
    disambiguation: isSecond ? 'later' : 'compatible',
  }).epochMilliseconds

/** Whether the local time exists: daylight saving skips an hour in spring. */
export const isOnClock = (clock: ClockTime, zone?: string | null) => {
  const shown = toClockTime(fromClockTime(clock, zone), zone)
  return shown.hour === clock.hour && shown.minute === clock.minute
}

/** The days of the month around a time, as "2026-12-15", and the weekday of the first. */
export const daysOfMonth = (time: number) => {
  const first = Temporal.PlainDate.from(dayText(time)).with({day: 1})
  return {
    days: Array.from({length: first.daysInMonth}, (_, index) =>
      first.with({day: index + 1}).toString(),
    ),
    /** 0 for Sunday */
    firstWeekday: first.dayOfWeek % 7,
  }
}
