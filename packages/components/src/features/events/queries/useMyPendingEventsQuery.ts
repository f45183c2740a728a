import {keepPreviousData} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {selectActiveUserLastPendingEventTimestamp} from '@/model/auth/settings/userSettingsSelectors'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import type {EventRecord} from '@/model/events/eventRecords'
import {MINUTE, WEEK} from '@/model/time/durations'

/** An event that waits for somebody to do something about it. */
export type PendingEventItem = {
  event?: EventRecord
  /** for an invitation */
  inviteId?: string
  /** "collab": the group is asked to hold the event too */
  type: 'collab' | 'draft' | 'invite'
}

/** The person's own drafts and invitations, outside of groups; asked for anew when they change. */
export const useMyPendingEventsQuery = ({enabled}: {enabled: boolean}) => {
  const lastChange = useSelector(selectActiveUserLastPendingEventTimestamp)
  return useApiFetchQuery<{pendingEvents?: PendingEventItem[]}>(
    {type: 'standalonePendingEvents'},
    {
      enabled,
      gcTime: WEEK,
      // The list stays while it is asked for anew.
      placeholderData: keepPreviousData,
      queryKey: ['standalonePendingEvents', lastChange],
      staleTime: 2 * MINUTE,
    },
  )
}
