import type {EventRecord} from '@/model/events/eventRecords'

/** Events that haven't started and aren't canceled, earliest first. */
export const upcomingEvents = (pages: readonly {events: EventRecord[]}[], now = Date.now()) =>
  pages
    .flatMap(({events}) => events)
    .filter(({canceled, timestamp = 0}) => !canceled && timestamp > now)
    .sort((one, other) => (one.timestamp ?? 0) - (other.timestamp ?? 0))
