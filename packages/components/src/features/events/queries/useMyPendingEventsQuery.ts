import {keepPreviousData} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {selectActiveUserLastPendingEventTimestamp} from '@/model/auth/settings/userSettingsSelectors'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import type {EventRecord} from '@/model/events/eventRecords'
import {MINUTE, WEEK} from '@/model/time/durations'

/** An event that requires an action by the user. */
export type PendingEventItem = {
  event?: EventRecord
  /** Only for invitations. */
  inviteId?: string
  /** "collab" is a request to co-host another group's event. */
  type: 'collab' | 'draft' | 'invite'
}

/** The user's personal drafts and invitations. Fetched again when `lastChange` changes. */
export const useMyPendingEventsQuery = ({enabled}: {enabled: boolean}) => {
  const lastChange = useSelector(selectActiveUserLastPendingEventTimestamp)
  return useApiFetchQuery<{pendingEvents?: PendingEventItem[]}>(
    {type: 'standalonePendingEvents'},
    {
      enabled,
      gcTime: WEEK,
      // Keeps showing the previous list while a new one loads.
      placeholderData: keepPreviousData,
      queryKey: ['standalonePendingEvents', lastChange],
      staleTime: 2 * MINUTE,
    },
  )
}
