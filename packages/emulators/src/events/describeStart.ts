import {localTime} from './clock.ts'
import type {EventRecord} from './eventRecords.ts'

/** In the reader's time, as in the app; an event elsewhere makes it say so. */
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
