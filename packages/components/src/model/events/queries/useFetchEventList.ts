import {useQueryClient} from '@tanstack/react-query'
import {useStore} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import type {RecordPayload} from '@/model/data/calls/callableNames'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {type EventListVersions, mergeEventList, getPartVersions} from '../eventListParts'
import type {EventRecord} from '../eventRecords'
import {EventListLoaded} from '../eventsActions'
import {type EventsRootState, selectEventList} from '../eventsSelectors'
import {cacheListedEvents} from './useEventQuery'

type SentList = {
  events?: EventRecord[]
  myEvents?: EventRecord[]
  versions?: EventListVersions
}

/** Asks for a list of events. One with an id stays on the device, and only its changes are sent. */
export const useFetchEventList = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const {getState} = useStore<AuthRootState & EventsRootState>()

  return async (payload: RecordPayload<'api-fetch'>, listId = '') => {
    const userId = selectActiveUserId(getState())
    const known = selectEventList(getState(), listId)
    const versions = known && getPartVersions(known)
    const {data} = await FirebaseFunctionsCallable<SentList | null>({
      logger,
      name: 'api-fetch',
      payload: {...payload, versions},
    })
    const sent = data?.events ?? data?.myEvents ?? []
    const parts = mergeEventList(known ?? {}, {events: sent, versions: data?.versions})
    // Whoever signed out meanwhile leaves nothing on the device.
    const isSamePerson = selectActiveUserId(getState()) === userId
    if (listId && isSamePerson) dispatch(EventListLoaded({listId, parts}))
    const events = Object.values(parts).flatMap(part => part.events)
    cacheListedEvents(queryClient, events)
    return events
  }
}
