import {createSelector} from '@reduxjs/toolkit'
import {emptyRecord} from '@/model/store/emptyRecord'
import type {EventListParts} from './eventListParts'
import type {EventAttendance, EventRecord} from './eventRecords'
import type {EventsState} from './eventsSlice'

/** State persisted by an earlier version may lack any field. */
export type EventsRootState = {events: Partial<EventsState>}

export const selectActiveEventId = ({events}: EventsRootState) => events.activeEventId ?? ''

/** By group id, then by event id. */
export const selectAllCommunityEventIds = ({
  events,
}: EventsRootState): EventsState['communityEventIds'] => events.communityEventIds ?? emptyRecord

export const selectAllEvents = ({events}: EventsRootState): EventsState['events'] =>
  events.events ?? emptyRecord

/** By event id, then by user id. */
export const selectAllEventAttendance = ({
  events,
}: EventsRootState): EventsState['eventAttendance'] => events.eventAttendance ?? emptyRecord

export const selectAllEventReadAcls = ({events}: EventsRootState): EventsState['readAcls'] =>
  events.readAcls ?? emptyRecord

/** Screens select events by id, because two can be open at the same time. */
export const selectEvent = (state: EventsRootState, eventId: string): EventRecord | undefined =>
  selectAllEvents(state)[eventId]

/**
 * The stored attendance, possibly from an earlier session: `selectAttendanceStatus` tells whether it is
 * current.
 */
export const selectEventAttendance = (
  state: EventsRootState,
  eventId: string,
): EventAttendance | undefined => selectAllEventAttendance(state)[eventId]

/** Undefined until all RSVPs were loaded or denied in this session. */
export const selectAttendanceStatus = (
  {events}: EventsRootState,
  eventId: string,
): 'loaded' | 'refused' | undefined => events.attendanceAnswers?.[eventId]

/** Whether other users' RSVPs are known. Event cards load only the user's own one. */
export const selectHasOthersRsvps = (
  state: EventsRootState,
  eventId: string,
  userId: string,
): boolean =>
  selectAttendanceStatus(state, eventId) !== undefined ||
  Object.keys(selectEventAttendance(state, eventId) ?? {}).some(id => id !== userId)

/**
 * The last fetched list, possibly from an earlier session. The id is a group's id, or the filter for the
 * user's own events.
 */
export const selectEventList = (
  {events}: EventsRootState,
  listId: string,
): EventListParts | undefined => events.eventLists?.[listId]

/** By user id. */
export const selectEventNotes = (
  {events}: EventsRootState,
  eventId: string,
): EventsState['eventNotes'][string] => events.eventNotes?.[eventId] ?? emptyRecord

const noEvent: EventRecord = emptyRecord
const noAttendance: EventAttendance = emptyRecord

export const selectActiveEvent = createSelector(
  [selectAllEvents, selectActiveEventId],
  (events, eventId) => events[eventId] ?? noEvent,
)

export const selectActiveEventAttendance = createSelector(
  [selectActiveEventId, selectAllEventAttendance],
  (eventId, attendance) => attendance[eventId] ?? noAttendance,
)
