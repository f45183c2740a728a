import {useQuery} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {HOUR, MINUTE} from '@/model/time/durations'
import {useFetchEventList} from './useFetchEventList'

export type MyEventsFilter = 'past' | 'upcoming'

export const MyEventsQueryKey = (filter: MyEventsFilter | '') => ['myEvents', filter] as const

/** The person's own events, in all groups and outside of them; without a filter nobody asks. */
export const useMyEventsQuery = (filter: MyEventsFilter | '') => {
  const fetchEventList = useFetchEventList()
  const userId = useSelector(selectActiveUserId)
  return useQuery({
    enabled: userId !== '' && filter !== '',
    gcTime: HOUR,
    queryFn: async () => ({myEvents: await fetchEventList({filter, type: 'myEvents'}, filter)}),
    queryKey: MyEventsQueryKey(filter),
    staleTime: 5 * MINUTE,
  })
}
