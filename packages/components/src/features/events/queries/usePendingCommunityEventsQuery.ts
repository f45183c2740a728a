import {useQuery} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {HasEventEnded} from '@/model/events/rules/eventTimes'
import {
  type CommunitiesRootState,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {DAY} from '@/model/time/durations'
import type {PendingEventItem} from './useMyPendingEventsQuery'

/**
 * A group's drafts, co-hosting requests and invitations. Fetched again when the group's profile reports a
 * change.
 */
export const usePendingCommunityEventsQuery = ({
  communityId,
  enabled,
  logger,
}: {
  communityId: string
  enabled: boolean
  logger: LoggingService
}) => {
  const profile = useSelector(
    (state: CommunitiesRootState) => selectAllCommunityProfiles(state)[communityId],
  )
  return useQuery({
    enabled: enabled && communityId !== '' && profile !== undefined,
    gcTime: 7 * DAY,
    // Keeps showing the previous list while a new one loads, but never that of another group.
    placeholderData: (former, formerQuery) =>
      formerQuery?.queryKey[1] === communityId ? former : undefined,
    queryFn: async () => {
      const {data} = await FirebaseFunctionsCallable<{pendingEvents?: PendingEventItem[]} | null>({
        logger,
        name: 'events-fetchPendingCommunityEvents',
        payload: {communityId},
      })
      return data?.pendingEvents ?? []
    },
    queryKey: ['pendingEvents', communityId, profile?.latestPendingEventTimestamp ?? 0] as const,
    // The list is cached for a day, and events end meanwhile. Drafts stay until they are deleted.
    select: items => items.filter(({event, type}) => type === 'draft' || !HasEventEnded(event)),
    staleTime: DAY,
  })
}
