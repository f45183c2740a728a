import {useQuery, useQueryClient} from '@tanstack/react-query'
import {useEffect, useRef} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserLastPendingEventTimestamp,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {HOUR, MINUTE} from '@/model/time/durations'
import {useFetchEventList} from './useFetchEventList'

export type MyEventsFilter = 'past' | 'upcoming'

export const MyEventsQueryKey = (filter: MyEventsFilter | '') => ['myEvents', filter] as const

/**
 * When the user accepts an invitation on another device, or a host registers them, the event appears in this
 * list.
 */
const useRefetchOnInvitationChange = () => {
  const queryClient = useQueryClient()
  const lastChange = useSelector(selectActiveUserLastPendingEventTimestamp)
  const isLoaded = useSelector(selectUserSettingsFetched)
  const previousChange = useRef<number>(undefined)
  useEffect(() => {
    if (!isLoaded) return
    if (previousChange.current !== undefined && previousChange.current !== lastChange) {
      void queryClient.invalidateQueries({queryKey: ['myEvents']})
    }
    previousChange.current = lastChange
  }, [isLoaded, lastChange, queryClient])
}

/** The user's events, in all groups and outside of them. An empty filter disables the query. */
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
