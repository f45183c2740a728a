import {Temporal} from 'temporal-polyfill'
import {deviceTimezone, zoneBesideClock} from './deviceTimezone'

/**
 * All arithmetic with dates. Times are milliseconds since the epoch; days, weeks and months are those
 * of a time zone, the device's unless another is named. A day may last 23 or 25 hours there.
 */

/** What a clock on the wall shows; months count from 1. */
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

/** A zone that can be counted in: no zone and an unknown one count as the device's. */
export const zoneOrDevice = (zone?: string | null) =>
  zone && isKnownZone(zone) ? zone : deviceTimezone()

const inZone = (time: number, zone?: string | null) =>
  Temporal.Instant.fromEpochMilliseconds(Math.trunc(time)).toZonedDateTimeISO(zoneOrDevice(zone))

/** One zone may go by several names, such as Asia/Kolkata and Asia/Calcutta. */
export const isSameZone = (one?: string | null, other?: string | null) =>
  zoneOrDevice(one) === zoneOrDevice(other) || inZone(0, one).equals(inZone(0, other))

/** Lists count the device's days by the thousand, which its own clock does in no time. */
export const startOfDay = (time: number, zone?: string | null) => {
  const named = zone || zoneBesideClock()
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

/** The same time of day so many days later, or earlier for a negative number. */
export const addDays = (time: number, days: number, zone?: string | null) =>
  inZone(time, zone).add({days}).epochMilliseconds

/** Where the later month is too short, its last day. */
export const addMonths = (time: number, months: number, zone?: string | null) =>
  inZone(time, zone).add({months}).epochMilliseconds

/** How many midnights lie between two times; negative when the second is on an earlier day. */
export const daysBetween = (from: number, to: number, zone?: string | null) =>
  inZone(from, zone).toPlainDate().until(inZone(to, zone).toPlainDate()).days

/** How many days, weeks or months have passed, with the begun one as a fraction. */
export const countUnits = (
  from: number,
  to: number,
  unit: 'days' | 'months' | 'weeks',
  zone?: string | null,
) =>
  inZone(from, zone)
    .until(inZone(to, zone))
    .total({relativeTo: inZone(from, zone), unit})

/** The day as calendars name it: "2026-12-15". */
export const dayText = (time: number, zone?: string | null) => {
  const named = zone || zoneBesideClock()
  if (named) return inZone(time, named).toPlainDate().toString()
  const date = new Date(time)
  const twoDigits = (number: number) => String(number).padStart(2, '0')
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
}

/** When such a day begins. */
export const startOfDayText = (day: string, zone?: string | null) =>
  Temporal.PlainDate.from(day).toZonedDateTime(zoneOrDevice(zone)).epochMilliseconds

export const toClockTime = (time: number, zone?: string | null): ClockTime => {
  const {day, hour, minute, month, year} = inZone(time, zone)
  return {day, hour, minute, month, year}
}

/**
 * An hour that the change of the clocks leaves out counts as the one after it. Of an hour that comes twice
 * the first counts, unless the second one is asked for.
 */
export const fromClockTime = (
  clock: ClockTime,
  zone?: string | null,
  {isSecond = false}: {isSecond?: boolean} = {},
) =>
  Temporal.PlainDateTime.from(clock).toZonedDateTime(zoneOrDevice(zone), {
    disambiguation: isSecond ? 'later' : 'compatible',
  }).epochMilliseconds

/** Whether a clock there ever shows it: spring leaves an hour out. */
export const isOnClock = (clock: ClockTime, zone?: string | null) => {
  const shown = toClockTime(fromClockTime(clock, zone), zone)
  return shown.hour === clock.hour && shown.minute === clock.minute
}

/** The days of the month that holds a time, as calendars name them, and the weekday of the first. */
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
