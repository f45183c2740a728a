import {useQuery, useQueryClient} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {useLoggingService} from '../../analytics/LoggingContext'
import {selectActiveUserId} from '../../auth/authSelectors'
import {FirebaseFunctionsCallable} from '../../data/FirebaseFunctionsCallable'
import type {EventRecord} from '../eventRecords'
import {keepEventsOfList} from './useEventQuery'
import {HOUR, MINUTE} from '../../data/durations'

export type MyEventsFilter = 'past' | 'upcoming'

/** The person's own events, in all groups and outside of them; without a filter nobody asks. */
export const useMyEventsQuery = (filter: MyEventsFilter | '') => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const userId = useSelector(selectActiveUserId)
  return useQuery({
    enabled: userId !== '' && filter !== '',
    gcTime: HOUR,
    queryFn: async () => {
      const {data} = await FirebaseFunctionsCallable<{myEvents?: EventRecord[]} | null>({
        logger,
        name: 'api-fetch',
        payload: {filter, type: 'myEvents'},
      })
      const myEvents = data?.myEvents ?? []
      keepEventsOfList(queryClient, myEvents)
      return {myEvents}
    },
    queryKey: ['myEvents', filter],
    staleTime: 5 * MINUTE,
  })
}
