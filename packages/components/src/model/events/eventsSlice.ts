import {createReducer, isAnyOf, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {SigningOutAction} from '@/model/auth/authActions'
import {
  CommunityScopedDeletionsLoaded,
  GroupLost,
  UserLeftCommunity,
} from '@/model/groups/groupsActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import type {EventListParts} from './eventListParts'
import {
  type EventAttendance,
  EventCollaboratorStatus,
  type EventRecord,
  ResolveEventCollaboratorStatus,
} from './eventRecords'
import {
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
} from './eventsActions'

export type EventsState = {
  activeEventId: string
  /** Whether each event's attendance was loaded or denied in this session; absent while it is loading. */
  attendanceAnswers: Record<string, 'loaded' | 'refused'>
  /** By group id, including events that the group co-hosts. */
  communityEventIds: Record<string, Record<string, boolean>>
  communityHasPastEvents: Record<string, boolean>
  eventAttendance: Record<string, EventAttendance>
  /** By group id, or by the filter of the user's own events. */
  eventLists: Record<string, EventListParts>
  /** Attendees' notes to the hosts, by event and user id, as far as the user may read them. */
  eventNotes: Record<string, Record<string, string>>
  events: Record<string, EventRecord>
  readAcls: Record<string, boolean>
}

const initialState: EventsState = {
  activeEventId: '',
  attendanceAnswers: {},
  communityEventIds: {},
  communityHasPastEvents: {},
  eventAttendance: {},
  eventLists: {},
  eventNotes: {},
  events: {},
  readAcls: {},
}

const eventMaps = [
  'communityEventIds',
  'communityHasPastEvents',
  'eventAttendance',
  'eventLists',
  'eventNotes',
  'events',
  'readAcls',
] as const

const addEventToGroup = (state: EventsState, communityId: string, eventId: string) => {
  state.communityEventIds[communityId] ??= {}
  state.communityEventIds[communityId][eventId] = true
}

/** Keeps the stored object if the new one is equal, to avoid re-rendering. */
const storeEvent = (state: EventsState, eventId: string, event: EventRecord) => {
  const previous = (original(state) ?? state).events[eventId]
  const stored = replaceEqualDeep(previous, {...event, eventId})
  if (stored !== previous) state.events[eventId] = stored
}

const removeEvent = (state: EventsState, eventId: string) => {
  delete state.attendanceAnswers[eventId]
  delete state.eventAttendance[eventId]
  delete state.eventNotes[eventId]
  delete state.events[eventId]
}

const getAttendance = (state: EventsState, eventId: string) =>
  (original(state) ?? state).eventAttendance[eventId] ?? {}

/**
 * Immer skips frozen objects. Otherwise, a single RSVP would make it traverse the attendance of all events.
 */
const setAttendance = (state: EventsState, eventId: string, attendance: EventAttendance) => {
  const {eventAttendance} = original(state) ?? state
  state.eventAttendance = Object.freeze({
    ...eventAttendance,
    [eventId]: Object.freeze(attendance),
  })
}

const withoutRemovedFields = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined))

export const EventsReducer = createReducer(initialState, builder =>
  builder
    .addCase(ActiveEventChanged, (state, {payload}) => {
      // Drafts have no chat, attendees or payments to load.
      const isDraft = state.events[payload]?.isDraft
      if (typeof payload === 'string' && !isDraft) state.activeEventId = payload
    })
    .addCase(CommunityEventsLoaded, (state, {payload: {communityId, events}}) => {
      for (const [eventId, activity] of Object.entries(events)) {
        const {eventName, timestampEventEnd, timestampEventStart} = activity
        addEventToGroup(state, communityId, eventId)
        storeEvent(state, eventId, {
          ...(original(state) ?? state).events[eventId],
          timestamp: timestampEventStart,
          timestampEnd: timestampEventEnd,
          ...(eventName && {name: eventName}),
        })
      }
    })
    .addCase(EntireEventAttendanceUpdated, (state, {payload: {attendance, eventId}}) => {
      const previous = (original(state) ?? state).eventAttendance[eventId]
      const stored = replaceEqualDeep(previous, attendance)
      if (stored !== previous) state.eventAttendance[eventId] = stored
      state.attendanceAnswers[eventId] = 'loaded'
    })
    .addCase(EventAttendanceRefused, (state, {payload: {activeUserId, eventId}}) => {
      state.attendanceAnswers[eventId] = 'refused'
      // The user may no longer see the attendees. Their own RSVP has a separate listener.
      const own = getAttendance(state, eventId)[activeUserId]
      if (own) setAttendance(state, eventId, {[activeUserId]: own})
      else delete state.eventAttendance[eventId]
    })
    .addCase(OneEventAttendanceUpdated, (state, {payload}) => {
      const {eventAttendance: rsvp, eventId, userId} = payload
      const {[userId]: previous, ...others} = getAttendance(state, eventId)
      if (!rsvp) {
        setAttendance(state, eventId, others)
        return
      }
      const merged = withoutRemovedFields({...previous, ...rsvp})
      const stored = replaceEqualDeep(previous, merged)
      if (stored !== previous) setAttendance(state, eventId, {...others, [userId]: stored})
    })
    .addCase(EventCreated, (state, {payload: {communityId, event, eventId}}) => {
      addEventToGroup(state, communityId, eventId)
      state.events[eventId] = {...event}
      state.activeEventId = eventId
    })
    .addCase(EventListLoaded, (state, {payload: {listId, parts}}) => {
      state.eventLists[listId] = parts
    })
    .addCase(EventNotesLoaded, (state, {payload: {eventId, isOfAll, notes}}) => {
      state.eventNotes[eventId] = isOfAll ? notes : {...state.eventNotes[eventId], ...notes}
    })
    .addCase(EventRemoved, (state, {payload: {eventId}}) => {
      for (const eventIds of Object.values(state.communityEventIds)) delete eventIds[eventId]
      removeEvent(state, eventId)
    })
    .addCase(EventRemovedFromGroup, (state, {payload: {communityId, eventId}}) => {
      delete state.communityEventIds[communityId]?.[eventId]
    })
    .addCase(EventUpdated, (state, {payload: {event, eventId}}) => {
      const collaborators = event.collaborators ?? {}
      if (event.communityId) addEventToGroup(state, event.communityId, eventId)
      for (const [communityId, {status}] of Object.entries(collaborators)) {
        if (ResolveEventCollaboratorStatus(status) === EventCollaboratorStatus.ACCEPTED) {
          addEventToGroup(state, communityId, eventId)
        }
      }
      for (const communityId of Object.keys(state.events[eventId]?.collaborators ?? {})) {
        if (!(communityId in collaborators)) delete state.communityEventIds[communityId]?.[eventId]
      }
      storeEvent(state, eventId, event)
    })
    .addCase(HasPastEvents, (state, {payload: {communityId, hasPastEvents}}) => {
      state.communityHasPastEvents[communityId] = hasPastEvents
    })
    .addCase(ReadAclUpdated, (state, {payload: {eventId, permission}}) => {
      state.readAcls[eventId] = permission
    })
    .addCase(CommunityScopedDeletionsLoaded, (state, {payload: {communityId, deletions}}) => {
      for (const {eventId, type = 'EVENT'} of Object.values(deletions)) {
        if (type !== 'EVENT' || !eventId) continue
        delete state.communityEventIds[communityId]?.[eventId]
        removeEvent(state, eventId)
        if (state.activeEventId === eventId) state.activeEventId = ''
      }
    })
    .addCase(AppColdStart, state => {
      // State persisted by an earlier version may lack a map.
      for (const field of eventMaps) state[field] ??= {}
      state.activeEventId = ''
      state.attendanceAnswers = {}
      for (const [eventId, {schemaVersion = 0}] of Object.entries(state.events)) {
        // Incomplete records and those with an old schema are loaded again.
        if (schemaVersion < 2) delete state.events[eventId]
      }
    })
    .addMatcher(isAnyOf(GroupLost, UserLeftCommunity), (state, {payload: {communityId}}) => {
      for (const eventId of Object.keys(state.communityEventIds[communityId] ?? {})) {
        delete state.events[eventId]
      }
      delete state.communityEventIds[communityId]
      delete state.eventLists[communityId]
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
