import {useQuery, useQueryClient} from '@tanstack/react-query'
import {useEffect, useRef} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserLastPendingEventTimestamp} from '@/model/auth/settings/userSettingsSelectors'
import {HOUR, MINUTE} from '@/model/time/durations'
import {useFetchEventList} from './useFetchEventList'

export type MyEventsFilter = 'past' | 'upcoming'

export const MyEventsQueryKey = (filter: MyEventsFilter | '') => ['myEvents', filter] as const

/** An invitation that is accepted on another phone leaves what is pending, and comes here. */
const useRefetchOnInvitationChange = () => {
  const queryClient = useQueryClient()
  const lastChange = useSelector(selectActiveUserLastPendingEventTimestamp)
  const previousChange = useRef(lastChange)
  useEffect(() => {
    if (previousChange.current && previousChange.current !== lastChange) {
      void queryClient.invalidateQueries({queryKey: ['myEvents']})
    }
    previousChange.current = lastChange
  }, [lastChange, queryClient])
}

/** The person's own events, in all groups and outside of them; without a filter nobody asks. */
export const useMyEventsQuery = (filter: MyEventsFilter | '') => {
  useRefetchOnInvitationChange()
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
