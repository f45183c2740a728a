import {Temporal} from 'temporal-polyfill'

export const isZone = (zone: string) => {
  try {
    Temporal.Instant.fromEpochMilliseconds(0).toZonedDateTimeISO(zone)
    return true
  } catch {
    return false
  }
}

/** Unknown time zones fall back to the server's. */
export const localTime = (time: number, zone: string) => {
  const instant = Temporal.Instant.fromEpochMilliseconds(time)
  try {
    return instant.toZonedDateTimeISO(zone)
  } catch {
    return instant.toZonedDateTimeISO(Temporal.Now.timeZoneId())
  }
}

/** The start of the current month in the time zone. */
export const startOfMonth = (time: number, zone: string) =>
  localTime(time, zone).with({day: 1}).startOfDay().epochMilliseconds

/** The local date and time in the time zone. */
export const toPlainDateTime = (time: number, zone: string) =>
  localTime(time, zone).toPlainDateTime()

/**
 * The timestamp of a local time. If it occurs twice because clocks go back, returns the first; if it is
 * skipped because clocks go forward, returns one an hour later.
 */
export const toTimestamp = (dateTime: Temporal.PlainDateTime, zone: string) =>
  dateTime.toZonedDateTime(localTime(0, zone).timeZoneId).epochMilliseconds

/** The timestamp of a local time such as "06:30", a number of days from now. */
export const findTimestampAt = (days: number, time: string, zone: string) =>
  localTime(Date.now(), zone).add({days}).withPlainTime(time).epochMilliseconds
