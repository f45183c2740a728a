import type {EventRecord} from '@/model/events/eventRecords'

/** The event's timing when its card is pressed, for analytics. */
export type EventPressTiming = 'happeningNow' | 'invalid' | 'past' | 'unknown' | 'upcoming'

export const eventPressTiming = (event: EventRecord, now = Date.now()): EventPressTiming => {
  const {timestamp: start = 0, timestampEnd: end = 0} = event
  if (!start || !end) return 'invalid'
  if (end < now) return 'past'
  if (start > now) return 'upcoming'
  return start < now && end > now ? 'happeningNow' : 'unknown'
}
