import {useQueryClient} from '@tanstack/react-query'
import {useApiUpdateMutation} from '@/model/data/calls/apiQueries'
import type {CommunityMemberChanges} from '@/model/groups/communityRecords'
import {invalidateRoleAssignmentsQuery} from '@/model/roles/roleQueries'
import {type UserProfileDetails, UserProfileDetailsQueryKey} from './profile/userProfileDetails'

/** Updates a member, and the cached roles in their profile. */
export const useUpdateCommunityMemberMutation = (communityId: string, userId: string) => {
  const queryClient = useQueryClient()
  const queryKey = UserProfileDetailsQueryKey(communityId, userId)
  return useApiUpdateMutation<unknown, CommunityMemberChanges>({
    networkMode: 'always',
    onSuccess: (_, {addedRoleIds = [], removedRoleIds = []}) => {
      queryClient.setQueryData<UserProfileDetails | null>(queryKey, details =>
        details?.roleIds
          ? {
              ...details,
              roleIds: [
                ...details.roleIds.filter(roleId => !removedRoleIds.includes(roleId)),
                ...addedRoleIds,
              ],
              rolesReadAt: undefined,
            }
          : details,
      )
      if (addedRoleIds.length + removedRoleIds.length > 0) {
        invalidateRoleAssignmentsQuery(queryClient, communityId)
      }
    },
    // Refetches, because another leader may have changed the member too.
    onSettled: () => void queryClient.invalidateQueries({queryKey}),
  })
}
