import {Temporal} from 'temporal-polyfill'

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

/** The clock there shows the same time then, whatever was done to it meanwhile. */
export const addWeeks = (time: number, weeks: number, zone: string) =>
  localTime(time, zone).add({weeks}).epochMilliseconds

/** So many days from now at "06:30" there. */
export const atClock = (days: number, clock: string, zone: string) =>
  localTime(Date.now(), zone).add({days}).withPlainTime(clock).epochMilliseconds
