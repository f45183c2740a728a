import {Temporal} from 'temporal-polyfill'

export const isZone = (zone: string) => {
  try {
    Temporal.Instant.fromEpochMilliseconds(0).toZonedDateTimeISO(zone)
    return true
  } catch {
    return false
  }
}

/** An unknown zone counts as that of this device. */
export const localTime = (time: number, zone: string) => {
  const instant = Temporal.Instant.fromEpochMilliseconds(time)
  try {
    return instant.toZonedDateTimeISO(zone)
  } catch {
    return instant.toZonedDateTimeISO(Temporal.Now.timeZoneId())
  }
}

/** When the month began there. */
export const startOfMonth = (time: number, zone: string) =>
  localTime(time, zone).with({day: 1}).startOfDay().epochMilliseconds

/** What the clock there shows then. */
export const toPlainDateTime = (time: number, zone: string) =>
  localTime(time, zone).toPlainDateTime()

/** When the clock there shows it: the first time of two, and an hour later where it leaves the hour out. */
export const toTimestamp = (clock: Temporal.PlainDateTime, zone: string) =>
  clock.toZonedDateTime(localTime(0, zone).timeZoneId).epochMilliseconds

/** So many days from now at "06:30" there. */
export const findTimestampAt = (days: number, clock: string, zone: string) =>
  localTime(Date.now(), zone).add({days}).withPlainTime(clock).epochMilliseconds
