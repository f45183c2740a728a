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
  /** The sections of the attendees, in display order. */
  eventAttendance?: RsvpSectionDescriptor[]
}

export const EventQueryKey = (eventId: string) => ['event', eventId] as const

/** Adds the events of a list to the query cache, so that they open without a request. */
export const cacheListedEvents = (queryClient: QueryClient, events: readonly EventRecord[]) => {
  // Without observers, React Query would remove the entries after five minutes.
  queryClient.setQueryDefaults(['event'], {gcTime: WEEK})
  for (const event of events) {
    if (!event.eventId) continue
    queryClient.setQueryData<EventQueryResult | null>(EventQueryKey(event.eventId), cached => ({
      ...cached,
      event,
    }))
  }
}

/** The event was deleted, or the user may not read it. A retry won't help. */
export const isEventGone = (error: FirebaseFunctionsError | null) => error?.code === 'not-found'

/** The texts to show instead of the event, unless it was simply deleted. */
export const explainGoneEvent = (error: FirebaseFunctionsError | null) =>
  error?.details.reason === 'private-event'
    ? ({body: 'events:privateEventBody', title: 'events:privateEvent'} as const)
    : {}

const storedRecords = new WeakSet<EventRecord>()

/**
 * Fetches an event. Each response is also written to the store, but only once: when another component mounts,
 * the cached result may be older than the data from the live listener. Rows of long lists pass an infinite
 * `staleTime` to fetch only events that no list has provided.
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
    // Deleted events of a group are reported by the group's deletions listener. For personal events, this is
    // the only place that removes the event and its chat.
    if (isGone) dispatch(EventRemoved({eventId}))
  }, [dispatch, eventId, isGone])
  return query
}
