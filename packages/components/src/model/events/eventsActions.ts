import {createAction} from '@reduxjs/toolkit'
import type {EventListParts} from './eventListParts'
import type {
  CommunityEventActivity,
  EventAttendance,
  EventAttendanceRecord,
  EventRecord,
} from './eventRecords'

/** The payload is the id of the open event. */
export const ActiveEventChanged = createAction<string>('events/ActiveEventChanged')

/** A group's events with recent chat messages, by event id. */
export const CommunityEventsLoaded = createAction<{
  communityId: string
  events: Record<string, CommunityEventActivity>
}>('events/CommunityEventsLoaded')

/** All RSVPs to an event, by user id. */
export const EntireEventAttendanceUpdated = createAction<{
  activeUserId: string
  attendance: EventAttendance
  eventId: string
}>('events/EntireEventAttendanceUpdated')

/** One user's RSVP; null removes it. */
export const OneEventAttendanceUpdated = createAction<{
  eventAttendance: EventAttendanceRecord | null
  eventId: string
  userId: string
}>('events/OneEventAttendanceUpdated')

/** The user may not see the attendees. */
export const EventAttendanceRefused = createAction<{activeUserId: string; eventId: string}>(
  'events/EventAttendanceRefused',
)

/** A fetched list. Its id is the group's id, or the filter for the user's own events. */
export const EventListLoaded = createAction<{listId: string; parts: EventListParts}>(
  'events/EventListLoaded',
)

/** Attendees' notes to the hosts, by user id. Hosts receive all notes, others only their own. */
export const EventNotesLoaded = createAction<{
  eventId: string
  isOfAll: boolean
  notes: Record<string, string>
}>('events/EventNotesLoaded')

export const EventCreated = createAction<{
  communityId: string
  event: EventRecord
  eventId: string
}>('events/EventCreated')

export const EventUpdated = createAction<{event: EventRecord; eventId: string}>(
  'events/EventUpdated',
)

export const EventRemoved = createAction<{eventId: string}>('events/EventRemoved')

export const EventRemovedFromGroup = createAction<{communityId: string; eventId: string}>(
  'events/EventRemovedFromGroup',
)

export const HasPastEvents = createAction<{communityId: string; hasPastEvents: boolean}>(
  'events/HasPastEvents',
)

/** Whether the user may read an event that another group co-hosts. */
export const ReadAclUpdated = createAction<{eventId: string; permission: boolean}>(
  'events/ReadAclUpdated',
)

/** @public */
export const EventStoreActions = {
  ActiveEventChanged,
  CommunityEventsLoaded,
  EntireEventAttendanceUpdated,
  EventAttendanceRefused,
  EventCreated,
  EventListLoaded,
  EventNotesLoaded,
  EventRemoved,
  EventRemovedFromGroup,
  EventUpdated,
  HasPastEvents,
  OneEventAttendanceUpdated,
  ReadAclUpdated,
}
