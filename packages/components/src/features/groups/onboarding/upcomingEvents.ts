import type {EventRecord} from '../../events/eventRecords'

/** What has not begun yet, the earliest first. */
export const upcomingEvents = (pages: readonly {events: EventRecord[]}[], now = Date.now()) =>
  pages
    .flatMap(({events}) => events)
    .filter(({timestamp = 0}) => timestamp > now)
    .sort((one, other) => (one.timestamp ?? 0) - (other.timestamp ?? 0))
