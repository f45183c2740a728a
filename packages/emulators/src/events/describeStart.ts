import {DAY} from '../durations.ts'
import {localTime} from './localTime.ts'
import type {EventRecord} from './eventRecords.ts'

/** By time zone, language and fields. Creating a formatter takes much longer than formatting a time. */
const formatters = new Map<string, Intl.DateTimeFormat>()

function findFormatter(
  timeZone: string,
  language: string,
  {timeZoneName, year}: Pick<Intl.DateTimeFormatOptions, 'timeZoneName' | 'year'>,
) {
  const key = `${timeZone} ${language} ${timeZoneName} ${year}`
  const existing = formatters.get(key)
  if (existing) return existing
  const formatter = new Intl.DateTimeFormat(language, {
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
    month: 'short',
    timeZone,
    timeZoneName,
    weekday: 'short',
    year,
  })
  formatters.set(key, formatter)
  return formatter
}

/** Whether the event's local time differs from the time in the reader's time zone. */
export const isInOtherZone = ({timestamp = 0, timezone}: EventRecord, zone: string) =>
  Boolean(timezone) && localTime(timestamp, timezone!).offset !== localTime(timestamp, zone).offset

/**
 * Formats the start in the reader's time zone, as the app does. Names the zone if the event is in another
 * one, and the year unless the start is later this year. In December, last January would be read as the next.
 */
export function describeStart(
  event: EventRecord,
  zone: string,
  isJapanese: boolean,
  {namesZone = isInOtherZone(event, zone)} = {},
) {
  const {timestamp = 0} = event
  const start = localTime(timestamp, zone)
  const language = isJapanese ? 'ja-JP' : 'en-US'
  const now = Date.now()
  const needsNoYear = start.year === localTime(now, zone).year && timestamp > now - DAY
  return findFormatter(start.timeZoneId, language, {
    timeZoneName: namesZone ? 'short' : undefined,
    year: needsNoYear ? undefined : 'numeric',
  }).format(timestamp)
}
