import {type QueryClient, useQueryClient} from '@tanstack/react-query'
import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import {useLoggingService} from '../analytics/LoggingContext'
import {useApiCreateMutation, useApiRemoveMutation, useApiUpdateMutation} from '../data/apiQueries'
import {type CommunityState, CommunityStateQueryKey} from '../data/useCommunityStateQuery'
import {addRole, changeRole, type NewRole, removeRole, type RoleChanges} from './rolePatches'
import {
  invalidateRoleAssignmentsQuery,
  refetchCommunityState,
  RoleDetailsQueryKey,
} from './roleQueries'
import type {RoleDetails} from './roleRecords'

type RoleMember = {roleId: string; type: 'roleMember'; userId: string}
/** Each list holds the ids of the roles that grant the permission. */
type RolePermissionLists = {
  benefitsWriteRoleIds: string[]
  checkInReadRoleIds: string[]
  communityId: string
  eventsCreateRoleIds: string[]
  eventsWriteRoleIds: string[]
  invitesCreateRoleIds: string[]
  pagesWriteRoleIds: string[]
  topicsCreateRoleIds: string[]
  type: 'rolePermissions'
}

const showInState = (
  queryClient: QueryClient,
  communityId: string,
  change: (state: CommunityState) => CommunityState,
) => {
  queryClient.setQueryData<CommunityState | null>(
    CommunityStateQueryKey(communityId),
    state => state && change(state),
  )
  refetchCommunityState(queryClient, communityId)
  invalidateRoleAssignmentsQuery(queryClient, communityId)
}

/** Answers the new role's id. */
export const useCreateRoleMutation = (communityId: string) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  return useApiCreateMutation<string, NewRole>({
    onMutate: ({name}) => logger.logEvent(AnalyticsEvent.Role_Create, {roleName: name}),
    onSuccess: (roleId, role) =>
      showInState(queryClient, communityId, state =>
        addRole(state, communityId, roleId ?? '', role),
      ),
  })
}

export const useUpdateRoleMutation = (communityId: string) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  return useApiUpdateMutation<unknown, RoleChanges>({
    onMutate: ({name, roleId, secret}) =>
      logger.logEvent(AnalyticsEvent.Role_EditSave, {roleId, roleName: name, secret}),
    onSuccess: (_, changes) => {
      showInState(queryClient, communityId, state => changeRole(state, changes))
      queryClient.setQueryData<RoleDetails | null>(
        RoleDetailsQueryKey(communityId, changes.roleId),
        details => ({...details, memberUserIds: changes.userIds}),
      )
    },
  })
}

export const useRemoveRoleMutation = (communityId: string) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  return useApiRemoveMutation<unknown, {roleId: string; type: 'role'}>({
    onMutate: ({roleId}) => logger.logEvent(AnalyticsEvent.Role_Delete, {roleId}),
    onSuccess: (_, {roleId}) =>
      showInState(queryClient, communityId, state => removeRole(state, roleId)),
  })
}

export const useRemoveRoleMemberMutation = (communityId: string) => {
  const queryClient = useQueryClient()
  return useApiRemoveMutation<unknown, RoleMember>({
    onSuccess: (_, {roleId, userId}) => {
      queryClient.setQueryData<RoleDetails | null>(
        RoleDetailsQueryKey(communityId, roleId),
        details => ({
          ...details,
          memberUserIds: details?.memberUserIds?.filter(memberId => memberId !== userId),
        }),
      )
    },
  })
}

export const useUpdateRolePermissionsMutation = (communityId: string) => {
  const queryClient = useQueryClient()
  return useApiUpdateMutation<unknown, RolePermissionLists>({
    onSuccess: () => refetchCommunityState(queryClient, communityId),
  })
}
