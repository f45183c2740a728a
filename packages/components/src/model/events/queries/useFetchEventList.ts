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

/**
 * Returns a function that fetches a list of events. A list with an id is stored on the device, and only its
 * changes are sent.
 */
export const useFetchEventList = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const {getState} = useStore<AuthRootState & EventsRootState>()

  return async (payload: RecordPayload<'api-fetch'>, listId = '') => {
    const userId = selectActiveUserId(getState())
    const cached = selectEventList(getState(), listId)
    const versions = cached && getPartVersions(cached)
    const {data} = await FirebaseFunctionsCallable<SentList | null>({
      logger,
      name: 'api-fetch',
      payload: {...payload, versions},
    })
    const sent = data?.events ?? data?.myEvents ?? []
    const parts = mergeEventList(cached ?? {}, {events: sent, versions: data?.versions})
    // The user may have signed out meanwhile.
    const isSameUser = selectActiveUserId(getState()) === userId
    if (listId && isSameUser) dispatch(EventListLoaded({listId, parts}))
    const events = Object.values(parts).flatMap(part => part.events)
    cacheListedEvents(queryClient, events)
    return events
  }
}
