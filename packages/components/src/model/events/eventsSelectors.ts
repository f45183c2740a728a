import {createSelector} from '@reduxjs/toolkit'
import {emptyRecord} from '@/model/store/emptyRecord'
import type {EventListParts} from './eventListParts'
import type {EventAttendance, EventRecord} from './eventRecords'
import type {EventsState} from './eventsSlice'

/** A stored state of an earlier version may lack any field. */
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

/** Screens read by id: two events can be open at once. */
export const selectEvent = (state: EventsRootState, eventId: string): EventRecord | undefined =>
  selectAllEvents(state)[eventId]

/** What is held, maybe from an earlier run; `selectEventAttendanceAnswer` tells how far it is true. */
export const selectEventAttendance = (
  state: EventsRootState,
  eventId: string,
): EventAttendance | undefined => selectAllEventAttendance(state)[eventId]

/** Nothing until everybody's answers have arrived, or the person turned out not to see them. */
export const selectAttendanceStatus = (
  {events}: EventsRootState,
  eventId: string,
): 'loaded' | 'refused' | undefined => events.attendanceAnswers?.[eventId]

/** Cards of lists follow a person's own answer alone, which says nothing of the others'. */
export const selectHasOthersRsvps = (
  state: EventsRootState,
  eventId: string,
  userId: string,
): boolean =>
  selectAttendanceStatus(state, eventId) !== undefined ||
  Object.keys(selectEventAttendance(state, eventId) ?? {}).some(id => id !== userId)

/** A list as it was last told, maybe in an earlier run; by group id, or the filter of own events. */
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
