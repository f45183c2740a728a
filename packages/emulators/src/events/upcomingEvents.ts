import type {Database} from '../database/Database.ts'
import {hostingGroupIds, readAllEvents} from './eventRecords.ts'
import {isEventFor} from './eventRights.ts'

/** The group's upcoming events that the user can attend, earliest first. */
export const listUpcomingEvents = (database: Database, groupId: string, userId: string) =>
  readAllEvents(database)
    .filter(({event}) => !event.isDraft && !event.canceled && (event.timestamp ?? 0) > Date.now())
    .filter(({event}) => hostingGroupIds(event).includes(groupId))
    .filter(({event, eventId}) => isEventFor(database, eventId, event, userId))
    .toSorted(({event: one}, {event: other}) => (one.timestamp ?? 0) - (other.timestamp ?? 0))
