import {type QueryClient, replaceEqualDeep} from '@tanstack/react-query'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {callAndVerify, readLatest} from '@/model/data/calls/lostResponses'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {type DatabaseSnapshot, FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners, type SharedListenerKind} from '@/model/data/database/Listeners'
import {
  StripeEventPaymentsLoaded,
  StripeOneEventPaymentLoaded,
} from '@/model/payments/stripeActions'
import type {AppThunk} from '@/model/store/thunk'
import {addDays} from '@/model/time/dates'
import type {
  CommunityEventActivity,
  EventAttendance,
  EventAttendanceRecord,
  EventGuest,
  EventPaymentRecord,
  EventRecord,
  RsvpStatus,
} from './eventRecords'
import {
  CommunityEventsLoaded,
  EntireEventAttendanceUpdated,
  EventAttendanceRefused,
  EventNotesLoaded,
  EventRemoved,
  EventUpdated,
  OneEventAttendanceUpdated,
  ReadAclUpdated,
} from './eventsActions'
import {type EventsRootState, selectEventAttendance} from './eventsSelectors'
import {InvalidateEventLists, InvalidateEventQueries} from './queries/invalidateEvents'
import {EventQueryKey, type EventQueryResult} from './queries/useEventQuery'

export type RsvpUpdateRequest = {
  eventId: string
  /** null removes a guest */
  guests?: Record<string, EventGuest | null> | null
  /** the id of the invite link that the user opened, '' for none */
  inviteId?: string
  message?: string
  registrationTypeId?: string
  rsvpStatus: RsvpStatus
  userId: string
}

/** Some callables return an error code instead of failing. */
type ErrorResponse = {error?: string} | null

type EventKey = {communityId: string; eventId: string}
type AttendeeKey = EventKey & {userId: string}
type ListSubscription = {communityId: string; onChange: (snapshot: DatabaseSnapshot) => void}

const throwIfRefused = (answer: ErrorResponse) => {
  if (answer?.error) throw new Error(answer.error)
}

/** Event lists show these fields or are sorted by them. */
const fieldsInLists = ['canceled', 'name', 'timestamp', 'timestampEnd'] as const

const eventPath = (eventId: string) => databasePath`/events/v2/${eventId}`

/**
 * Ignores the co-hosting groups, since the database's record lacks those that haven't accepted. If they change,
 * `savedAt` does too.
 */
const isSameEvent = (
  {collaborators: _, ...fields}: EventRecord,
  {collaborators: __, ...others}: EventRecord,
) => replaceEqualDeep(fields, others) === fields

const attachChildListener = (
  kind: SharedListenerKind,
  {communityId, onChange}: ListSubscription,
  path: () => string,
) =>
  attachListener(Listeners, kind, communityId, () => FirebaseDatabase().ref(path()), {
    child_added: onChange,
    child_changed: onChange,
    child_removed: onChange,
  })

/** Adds removed fields as undefined, because the store keeps fields that a record omits. */
const withRemovedFields = (
  stored: EventAttendanceRecord | undefined,
  record: EventAttendanceRecord,
): EventAttendanceRecord => ({
  ...Object.fromEntries(Object.keys(stored ?? {}).map(field => [field, undefined])),
  ...record,
})

/** Reads and changes events. Event records are written only by the back end. */
export const EventsFirebase = {
  /** Loads all RSVPs, then updates them one by one. */
  AttachEventAttendanceListener:
    (eventId: string): AppThunk<void, AuthRootState & EventsRootState> =>
    (dispatch, getState) => {
      if (!eventId || Listeners.EVENT_ATTENDANCE[eventId]) return
      const attendanceRef = () =>
        FirebaseDatabase().ref(databasePath`/eventAttendance/v2/${eventId}`)
      let isLoaded = false
      const change = (userId: string | null, rsvp: EventAttendanceRecord | null) => {
        if (!isLoaded || !userId) return
        const stored = selectEventAttendance(getState(), eventId)?.[userId]
        const eventAttendance = rsvp && withRemovedFields(stored, rsvp)
        dispatch(OneEventAttendanceUpdated({eventAttendance, eventId, userId}))
      }
      const update = (snapshot: DatabaseSnapshot) => change(snapshot.key, snapshot.val())
      attachListener(
        Listeners,
        'EVENT_ATTENDANCE',
        eventId,
        attendanceRef,
        {
          child_added: update,
          child_changed: update,
          child_removed: ({key}) => change(key, null),
        },
        () =>
          dispatch(EventAttendanceRefused({activeUserId: selectActiveUserId(getState()), eventId})),
      )
      const listener = Listeners.EVENT_ATTENDANCE[eventId]
      // The SDK loads the list once for both listeners. On phones, a `value` listener passes the whole list
      // to JavaScript with every change, so this one is detached after the first result.
      const entireList = attendanceRef()
      entireList.on('value', snapshot => {
        entireList.off()
        if (Listeners.EVENT_ATTENDANCE[eventId] !== listener) return
        isLoaded = true
        dispatch(
          EntireEventAttendanceUpdated({
            activeUserId: selectActiveUserId(getState()),
            attendance: snapshot.val<EventAttendance>() ?? {},
            eventId,
          }),
        )
      })
    },

  /**
   * Loads the user's own RSVP. Event cards need no others unless places are limited. When the RSVP changes, the
   * list of the user's events is fetched again.
   */
  AttachOwnRsvpListener:
    (eventId: string, queryClient: QueryClient): AppThunk<void, AuthRootState & EventsRootState> =>
    (dispatch, getState) => {
      const userId = selectActiveUserId(getState())
      if (!userId) return
      /** Undefined until the RSVP was loaded. */
      let lastAnswer: string | undefined
      attachListener(
        Listeners,
        'EVENT_ATTENDANCE_FOR_USER',
        eventId,
        () => FirebaseDatabase().ref(databasePath`/eventAttendance/v2/${eventId}/${userId}`),
        {
          value: snapshot => {
            const stored = selectEventAttendance(getState(), eventId)?.[userId]
            const rsvp = snapshot.val<EventAttendanceRecord>()
            const answer = rsvp?.going ?? ''
            if (lastAnswer !== undefined && lastAnswer !== answer) InvalidateEventLists(queryClient)
            lastAnswer = answer
            if (!rsvp && !stored) return
            const eventAttendance = rsvp && withRemovedFields(stored, rsvp)
            dispatch(OneEventAttendanceUpdated({eventAttendance, eventId, userId}))
          },
        },
      )
    },

  /** Stores the event and invalidates its queries when it has changed. */
  AttachEventListener:
    (eventId: string, queryClient: QueryClient): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'EVENT',
        eventId,
        () => FirebaseDatabase().ref(eventPath(eventId)),
        {
          value: snapshot => {
            const event = snapshot.val<EventRecord>()
            if (event) dispatch(EventUpdated({event, eventId}))
            const cached = queryClient.getQueryData<EventQueryResult>(EventQueryKey(eventId))?.event
            if (!cached || isSameEvent(cached, {...event, eventId})) return
            InvalidateEventQueries(queryClient, eventId)
            const areListsOutdated =
              event && fieldsInLists.some(field => event[field] !== cached[field])
            if (areListsOutdated) InvalidateEventLists(queryClient, event.communityId)
          },
        },
        // The database denies access to deleted events.
        () => {
          InvalidateEventQueries(queryClient, eventId)
          InvalidateEventLists(queryClient)
        },
      ),

  /** For hosts and admins. */
  EventNotesListener_ForEvent:
    (eventId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'EVENT_NOTES',
        eventId,
        () => FirebaseDatabase().ref(databasePath`/eventNotes/${eventId}`),
        {
          value: snapshot => {
            const notes = snapshot.val<Record<string, string>>() ?? {}
            dispatch(EventNotesLoaded({eventId, isOfAll: true, notes}))
          },
        },
      ),

  EventNotesListener_ForUser:
    ({eventId, userId}: {eventId: string; userId: string}): AppThunk =>
    dispatch => {
      if (!userId) return
      attachListener(
        Listeners,
        'EVENT_NOTES_FOR_USER',
        eventId,
        () => FirebaseDatabase().ref(databasePath`/eventNotes/${eventId}/${userId}`),
        {
          value: snapshot => {
            const notes = {[userId]: snapshot.val<string>() ?? ''}
            dispatch(EventNotesLoaded({eventId, isOfAll: false, notes}))
          },
        },
      )
    },

  AttachEventReadAclListener:
    (eventId: string): AppThunk<void, AuthRootState> =>
    (dispatch, getState) => {
      const userId = selectActiveUserId(getState())
      attachListener(
        Listeners,
        'EVENT_READ_ACLS',
        eventId,
        () => FirebaseDatabase().ref(databasePath`/eventReadAcls/${userId}/${eventId}`),
        {
          value: snapshot =>
            dispatch(ReadAclUpdated({eventId, permission: snapshot.val<boolean>() ?? false})),
        },
      )
    },

  AttachDraftEventsListener: (list: ListSubscription) =>
    attachChildListener(
      'PENDING_EVENTS_DRAFTS',
      list,
      () => databasePath`/communityDraftEvents/${list.communityId}`,
    ),

  AttachPendingCollabInvitesListener: (list: ListSubscription) =>
    attachChildListener(
      'PENDING_EVENTS_COLLABS',
      list,
      () => databasePath`/communityCollabInvites/${list.communityId}`,
    ),

  /** Returns the id of the published event, '' for none. */
  CreateEventFromDraft: async ({
    logger,
    ...payload
  }: EventKey & {logger: LoggingService; notificationMode: string}) => {
    const {data} = await FirebaseFunctionsCallable<string | null>({
      logger,
      name: 'events-publishEventFromDraft',
      payload,
    })
    return data ?? ''
  },

  FetchAllCommunityEvents: async ({
    logger,
    ...payload
  }: {
    communityId: string
    endTimestamp?: number
    logger: LoggingService
    startTimestamp?: number
  }): Promise<EventRecord[]> => {
    const {data} = await FirebaseFunctionsCallable<EventRecord[] | ErrorResponse>({
      logger,
      name: 'events-fetchCommunityEvents',
      payload,
    })
    if (Array.isArray(data)) return data
    throwIfRefused(data)
    return []
  },

  /** Undefined if the back end can't be reached. */
  readLatestRsvp: ({eventId, userId}: {eventId: string; userId: string}) =>
    readLatest<EventAttendanceRecord>(databasePath`/eventAttendance/v2/${eventId}/${userId}`),

  /** Undefined if the back end can't be reached. */
  readLatestEvent: (eventId: string) => readLatest<EventRecord>(eventPath(eventId)),

  SaveEventPayment: async (payload: Record<string, unknown>) => {
    const {data} = await FirebaseFunctionsCallable<ErrorResponse>({
      enableGlobalErrorHandling: true,
      name: 'events-saveEventPayment',
      payload,
    })
    throwIfRefused(data)
  },

  /** Waits a few seconds for the listeners to receive the change: after a lost connection, they are late. */
  UpdateEventCheckIn: async ({
    checkedIn,
    eventId,
    guestId,
    logger,
    memberId,
    registrationTypeId = '',
  }: {
    checkedIn: boolean
    eventId: string
    guestId?: string
    logger: LoggingService
    memberId: string
    registrationTypeId?: string
  }) => {
    const answer = await FirebaseFunctionsCallable<{isReminded?: boolean} | null>({
      enableGlobalErrorHandling: true,
      logger,
      name: 'events-checkInAttendee',
      payload: {checkedIn, eventId, guestId, registrationTypeId, userId: memberId},
    })
    await EventsFirebase.readLatestRsvp({eventId, userId: memberId})
    return answer
  },

  UpdatePriceForAttendee: ({
    eventId,
    guestId,
    priceInCentsOverride,
    userId,
  }: {
    eventId: string
    guestId?: string
    priceInCentsOverride: number
    userId: string
  }) =>
    FirebaseFunctionsCallable({
      name: 'events-updatePriceForAttendee',
      payload: {eventId, guestId, priceInCentsOverride, userId},
    }),

  UpdateRsvp: async (request: RsvpUpdateRequest, logger: LoggingService) => {
    const {eventId, guests, inviteId, message, registrationTypeId, rsvpStatus, userId} = request
    const {data} = await FirebaseFunctionsCallable<ErrorResponse>({
      logger,
      name: 'events-updateOneRsvp',
      payload: {eventId, guests, inviteId, message, registrationTypeId, rsvpStatus, userId},
    })
    throwIfRefused(data)
  },

  UpdateRsvpMessage: (payload: {eventId: string; isNote: boolean; message: string}) =>
    FirebaseFunctionsCallable({name: 'events-updateRsvpMessage', payload}),

  EventPaymentListener_ForEvent:
    ({communityId, eventId}: EventKey): AppThunk<void, AuthRootState> =>
    (dispatch, getState) => {
      if (!communityId) return
      attachListener(
        Listeners,
        'EVENT_PAYMENTS',
        eventId,
        () => FirebaseDatabase().ref(databasePath`/stripe/eventPayments/${communityId}/${eventId}`),
        {
          value: snapshot => {
            // The list omits attendees without a payment. The empty record tells the user's registration that
            // their payment was loaded.
            const userId = selectActiveUserId(getState())
            const payments = snapshot.val<Record<string, EventPaymentRecord>>() ?? {}
            dispatch(
              StripeEventPaymentsLoaded({
                eventId,
                payments: {...(userId && {[userId]: {}}), ...payments},
              }),
            )
          },
        },
      )
    },

  EventPaymentListener_ForUser:
    ({communityId, eventId, userId}: AttendeeKey): AppThunk =>
    dispatch => {
      if (!communityId || !userId) return
      attachListener(
        Listeners,
        'EVENT_PAYMENTS_FOR_USER',
        eventId,
        () =>
          FirebaseDatabase().ref(
            databasePath`/stripe/eventPayments/${communityId}/${eventId}/${userId}`,
          ),
        {
          value: snapshot => {
            const payment = snapshot.val<EventPaymentRecord>() ?? {}
            dispatch(StripeOneEventPaymentLoaded({eventId, payment, userId}))
          },
        },
      )
    },

  loadOneEvent:
    ({eventId}: {eventId: string}): AppThunk<Promise<void>> =>
    async dispatch => {
      if (!eventId) return
      try {
        const snapshot = await FirebaseDatabase().ref(eventPath(eventId)).once('value')
        const event = snapshot.val<EventRecord>()
        if (event) dispatch(EventUpdated({event, eventId}))
      } catch {
        // The user may not read this event.
      }
    },

  /** A group's events with chat messages in the last week. */
  CommunityEventChatsListener:
    (communityId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'COMMUNITY_EVENT_CHATS',
        communityId,
        () =>
          FirebaseDatabase()
            .ref(databasePath`/communityEvents/${communityId}`)
            .orderByChild('lastMessageAt')
            .startAt(addDays(Date.now(), -7)),
        {
          value: snapshot => {
            const events = snapshot.val<Record<string, CommunityEventActivity>>() ?? {}
            dispatch(CommunityEventsLoaded({communityId, events}))
          },
        },
      ),
}

export const AttachListenersForEvent = EventsFirebase.AttachEventAttendanceListener

/** Deletes an event. It stays on the device until the back end has deleted it. */
export const FirebaseRemoveEvent =
  ({
    communityId,
    eventId,
    logger,
    userId,
  }: AttendeeKey & {logger: LoggingService}): AppThunk<Promise<{data: unknown}>> =>
  async dispatch => {
    void dispatch(IncrementUserInteraction('Events_Delete'))
    const response = await FirebaseFunctionsCallable({
      logger,
      name: 'api-remove',
      payload: {communityId, eventId, ownerId: userId, type: 'event'},
    })
    dispatch(EventRemoved({eventId}))
    return response
  }

/** Removes an RSVP. When hosts remove an attendee, `asRead` identifies the RSVP that they saw. */
export const FirebaseRemoveRsvp = async (
  logger: LoggingService,
  request: {
    asRead?: Pick<EventAttendanceRecord, 'timestampLastModified'>
    eventId: string
    userId: string
  },
) => {
  await callAndVerify(
    async () => {
      const {data} = await FirebaseFunctionsCallable<ErrorResponse>({
        logger,
        name: 'events-updateOneRsvp',
        payload: {...request, rsvpStatus: ''},
      })
      throwIfRefused(data)
    },
    async () => {
      const rsvp = await EventsFirebase.readLatestRsvp(request)
      return rsvp !== undefined && !rsvp?.going
    },
  )
}
