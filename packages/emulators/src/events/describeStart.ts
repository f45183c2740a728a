import {localTime} from './localTime.ts'
import type {EventRecord} from './eventRecords.ts'

/**
 * Formats the start in the reader's time zone, as the app does. Names the zone if the event is in another
 * one.
 */
export function describeStart(
  {timestamp = 0, timezone}: EventRecord,
  zone: string,
  isJapanese: boolean,
) {
  const start = localTime(timestamp, zone)
  const isElsewhere = timezone && localTime(timestamp, timezone).offset !== start.offset
  return start.toLocaleString(isJapanese ? 'ja-JP' : 'en-US', {
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
    month: 'short',
    timeZoneName: isElsewhere ? 'short' : undefined,
    weekday: 'short',
  })
}
