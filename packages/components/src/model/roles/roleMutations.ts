import {type QueryClient, useQueryClient} from '@tanstack/react-query'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  useApiCreateMutation,
  useApiRemoveMutation,
  useApiUpdateMutation,
} from '@/model/data/calls/apiQueries'
import {type CommunityState, CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {invalidateProfilesInGroup} from '@/model/members/profile/userProfileDetails'
import type {PermissionLists} from './permissionLists'
import {addRole, changeRole, type NewRole, removeRole, type RoleChanges} from './rolePatches'
import {
  invalidateRoleAssignmentsQuery,
  refetchCommunityState,
  RoleDetailsQueryKey,
} from './roleQueries'
import type {RoleDetails} from './roleRecords'

type RoleMember = {roleId: string; type: 'roleMember'; userId: string}
type RolePermissionLists = PermissionLists & {
  asRead: PermissionLists
  communityId: string
  type: 'rolePermissions'
}

/** Cancels pending requests, which could overwrite the change with older data. */
const cancelRefetch = async (queryClient: QueryClient, queryKey: readonly string[]) => {
  if (queryClient.getQueryData(queryKey)) await queryClient.cancelQueries({queryKey})
}

const updateCachedState = async (
  queryClient: QueryClient,
  communityId: string,
  change: (state: CommunityState) => CommunityState,
) => {
  const queryKey = CommunityStateQueryKey(communityId)
  await cancelRefetch(queryClient, queryKey)
  queryClient.setQueryData<CommunityState | null>(queryKey, state => state && change(state))
  refetchCommunityState(queryClient, communityId)
  invalidateRoleAssignmentsQuery(queryClient, communityId)
  invalidateProfilesInGroup(queryClient, communityId)
}

const updateCachedRoleMembers = async (
  queryClient: QueryClient,
  {communityId, roleId}: {communityId: string; roleId: string},
  change: (memberUserIds: string[] | undefined) => string[] | undefined,
) => {
  const queryKey = RoleDetailsQueryKey(communityId, roleId)
  await cancelRefetch(queryClient, queryKey)
  queryClient.setQueryData<RoleDetails | null>(queryKey, details => ({
    ...details,
    memberUserIds: change(details?.memberUserIds),
  }))
}

// Fails immediately when offline, instead of applying the change hours later.
const failsOffline = {networkMode: 'always'} as const

/** The mutation returns the new role's id. */
export const useCreateRoleMutation = (communityId: string) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  return useApiCreateMutation<string, NewRole>({
    ...failsOffline,
    onMutate: ({name}) => logger.logEvent(AnalyticsEvent.Role_Create, {roleName: name}),
    onSuccess: (roleId, role) =>
      updateCachedState(queryClient, communityId, state =>
        addRole(state, communityId, roleId ?? '', role),
      ),
  })
}

export const useUpdateRoleMutation = (communityId: string) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  return useApiUpdateMutation<unknown, RoleChanges>({
    ...failsOffline,
    onMutate: ({name, roleId, secret}) =>
      logger.logEvent(AnalyticsEvent.Role_EditSave, {roleId, roleName: name, secret}),
    onSuccess: async (_, changes) => {
      await updateCachedState(queryClient, communityId, state => changeRole(state, changes))
      const {roleId, userIds} = changes
      await updateCachedRoleMembers(
        queryClient,
        {communityId, roleId},
        memberUserIds => userIds ?? memberUserIds,
      )
    },
  })
}

export const useRemoveRoleMutation = (communityId: string) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  return useApiRemoveMutation<unknown, {roleId: string; type: 'role'}>({
    ...failsOffline,
    onMutate: ({roleId}) => logger.logEvent(AnalyticsEvent.Role_Delete, {roleId}),
    onSuccess: (_, {roleId}) =>
      updateCachedState(queryClient, communityId, state => removeRole(state, roleId)),
  })
}

/** Deletes all invite links that assign the role. */
export const useRemoveRoleInvitesMutation = (communityId: string) => {
  const queryClient = useQueryClient()
  return useApiRemoveMutation<unknown, {roleId: string; type: 'roleInvites'}>({
    ...failsOffline,
    onSuccess: async (_, {roleId}) => {
      const queryKey = RoleDetailsQueryKey(communityId, roleId)
      await cancelRefetch(queryClient, queryKey)
      queryClient.setQueryData<RoleDetails | null>(
        queryKey,
        details => details && {...details, hasInviteLinks: false},
      )
    },
  })
}

export const useRemoveRoleMemberMutation = (communityId: string) => {
  const queryClient = useQueryClient()
  return useApiRemoveMutation<unknown, RoleMember>({
    ...failsOffline,
    onSuccess: async (_, {roleId, userId}) => {
      await updateCachedRoleMembers(queryClient, {communityId, roleId}, holders =>
        holders?.filter(memberId => memberId !== userId),
      )
      // The lists behind the role's sheet show the number of members.
      invalidateRoleAssignmentsQuery(queryClient, communityId)
      invalidateProfilesInGroup(queryClient, communityId)
    },
  })
}

export const useUpdateRolePermissionsMutation = (communityId: string) => {
  const queryClient = useQueryClient()
  return useApiUpdateMutation<unknown, RolePermissionLists>({
    ...failsOffline,
    onSuccess: () => refetchCommunityState(queryClient, communityId),
  })
}
