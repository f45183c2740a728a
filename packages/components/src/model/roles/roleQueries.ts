import type {QueryClient} from '@tanstack/react-query'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {SECOND, WEEK} from '@/model/time/durations'
import type {RoleAssignments, RoleDetails} from './roleRecords'

export const RoleDetailsQueryKey = (communityId: string, roleId: string) =>
  ['roleDetails', communityId, roleId] as const
export const RoleAssignmentsQueryKey = (communityId: string) =>
  ['roleAssignments', communityId] as const

type QueryOptions = {enabled?: boolean}

export const useRoleDetailsQuery = (
  {communityId, roleId}: {communityId: string; roleId: string},
  {enabled = true}: QueryOptions = {},
) =>
  useApiFetchQuery<RoleDetails>(
    {communityId, roleId, type: 'roleDetails'},
    {
      enabled: enabled && roleId !== '',
      gcTime: WEEK,
      queryKey: RoleDetailsQueryKey(communityId, roleId),
      staleTime: 0,
    },
  )

export const useRoleAssignmentsQuery = (
  {communityId}: {communityId: string},
  {enabled = true}: QueryOptions = {},
) =>
  useApiFetchQuery<RoleAssignments>(
    {communityId, type: 'roleAssignments'},
    {
      enabled: enabled && communityId !== '',
      gcTime: WEEK,
      queryKey: RoleAssignmentsQueryKey(communityId),
      staleTime: 0,
    },
  )

export const invalidateRoleAssignmentsQuery = (queryClient: QueryClient, communityId: string) =>
  void queryClient.invalidateQueries({queryKey: RoleAssignmentsQueryKey(communityId)})

/** Refetches after a delay, because the back end needs some time to update permissions. */
export const refetchCommunityState = (queryClient: QueryClient, communityId: string) => {
  setTimeout(
    () => void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)}),
    10 * SECOND,
  )
}
