import type {QueryClient} from '@tanstack/react-query'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {MINUTE, WEEK} from '@/model/time/durations'

/** A step in setting up a group. One of the two links leads to it. */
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

/** Call it after any change that may complete a step. */
export const InvalidateCommunityChecklist = (communityId: string, queryClient: QueryClient) =>
  queryClient.invalidateQueries({queryKey: CommunityChecklistQueryKey(communityId)})
