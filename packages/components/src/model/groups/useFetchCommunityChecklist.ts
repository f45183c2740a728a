import type {QueryClient} from '@tanstack/react-query'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {MINUTE, WEEK} from '@/model/time/durations'

/** A step towards a group that is ready for its members; one of the links leads to it. */
export type CommunityChecklistItem = {
  completed?: boolean
  /** a path of the app */
  deepLink?: string
  /** a web address */
  externalLink?: string
  id: string
  title: string
}

export const CommunityChecklistQueryKey = (communityId: string) =>
  ['communityChecklist', communityId] as const

export const useFetchCommunityChecklist = ({communityId}: {communityId: string}) =>
  useApiFetchQuery<{checklist?: (CommunityChecklistItem | null)[]}>(
    {communityId, type: 'communityChecklist'},
    {
      enabled: communityId !== '',
      gcTime: WEEK,
      queryKey: CommunityChecklistQueryKey(communityId),
      staleTime: 2 * MINUTE,
    },
  )

/** For whatever may have completed a step. */
export const InvalidateCommunityChecklist = (communityId: string, queryClient: QueryClient) =>
  queryClient.invalidateQueries({queryKey: CommunityChecklistQueryKey(communityId)})
