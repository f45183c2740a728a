import {createAction} from '@reduxjs/toolkit'
import type {EventListParts} from './eventListParts'
import type {
  CommunityEventActivity,
  EventAttendance,
  EventAttendanceRecord,
  EventRecord,
} from './eventRecords'

/** The payload is the id of the event that is looked at. */
export const ActiveEventChanged = createAction<string>('events/ActiveEventChanged')

/** The events of a group whose chats are busy, by event id. */
export const CommunityEventsLoaded = createAction<{
  communityId: string
  events: Record<string, CommunityEventActivity>
}>('events/CommunityEventsLoaded')

/** Everybody's answer to an event, by user id. */
export const EntireEventAttendanceUpdated = createAction<{
  activeUserId: string
  attendance: EventAttendance
  eventId: string
}>('events/EntireEventAttendanceUpdated')

/** One person's answer; without a record they no longer take part. */
export const OneEventAttendanceUpdated = createAction<{
  eventAttendance: EventAttendanceRecord | null
  eventId: string
  userId: string
}>('events/OneEventAttendanceUpdated')

/** The person may not see who comes. */
export const EventAttendanceRefused = createAction<{activeUserId: string; eventId: string}>(
  'events/EventAttendanceRefused',
)

/** What the back end told of a list: by the id of its group, or the filter of the person's own. */
export const EventListLoaded = createAction<{listId: string; parts: EventListParts}>(
  'events/EventListLoaded',
)

/** What people let the hosts know, by user id: the hosts have all notes, others their own. */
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

/** Whether the person may read an event that another group holds too. */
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
