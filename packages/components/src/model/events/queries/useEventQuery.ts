import type {QueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useStore} from 'react-redux'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import type {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {MINUTE, WEEK} from '@/model/time/durations'
import type {EventRecord, RsvpSectionDescriptor} from '../eventRecords'
import {EventRemoved, EventUpdated} from '../eventsActions'
import {type EventsRootState, selectEvent} from '../eventsSelectors'

export type EventQueryResult = {
  event?: EventRecord
  /** The sections of the answers, in the order to show them. */
  eventAttendance?: RsvpSectionDescriptor[]
}

export const EventQueryKey = (eventId: string) => ['event', eventId] as const

/** Lists hand over what they were told, so that opening an event asks for nothing first. */
export const cacheListedEvents = (queryClient: QueryClient, events: readonly EventRecord[]) => {
  // Kept as long as a fetched one, though nobody reads it yet.
  queryClient.setQueryDefaults(['event'], {gcTime: WEEK})
  for (const event of events) {
    if (!event.eventId) continue
    queryClient.setQueryData<EventQueryResult | null>(EventQueryKey(event.eventId), held => ({
      ...held,
      event,
    }))
  }
}

/** Deleted, or not for this person: another try brings nothing. */
export const isEventGone = (error: FirebaseFunctionsError | null) => error?.code === 'not-found'

/** What to say in its place, where it isn't simply deleted. */
export const explainGoneEvent = (error: FirebaseFunctionsError | null) =>
  error?.details.reason === 'private-event'
    ? ({body: 'events:privateEventBody', title: 'events:privateEvent'} as const)
    : {}

const storedRecords = new WeakSet<EventRecord>()

/**
 * One event. Its record also goes to the store, once for each answer: what a later reader finds in
 * the cache may be older than what came live meanwhile. Rows of long lists give an endless
 * `staleTime`, and so ask only for events that no list has told them of.
 */
export const useEventQuery = (eventId: string, enabled = true, staleTime = 2 * MINUTE) => {
  const dispatch = useAppDispatch()
  const store = useStore<EventsRootState>()
  const query = useApiFetchQuery<EventQueryResult>(
    {eventId, type: 'event'},
    {
      enabled: enabled && eventId !== '',
      gcTime: WEEK,
      queryKey: EventQueryKey(eventId),
      staleTime,
    },
  )
  const event = query.data?.event
  useEffect(() => {
    if (!event || !eventId || storedRecords.has(event)) return
    storedRecords.add(event)
    const editedAt = (record?: EventRecord) => record?.lastUpdateTimestamp ?? 0
    if (editedAt(selectEvent(store.getState(), eventId)) > editedAt(event)) return
    dispatch(EventUpdated({event, eventId}))
  }, [dispatch, event, eventId, store])
  const isGone = isEventGone(query.error)
  useEffect(() => {
    // Groups tell of what they have deleted; of a personal event nobody else does, and its chat ends too.
    if (isGone) dispatch(EventRemoved({eventId}))
  }, [dispatch, eventId, isGone])
  return query
}
