import {useQueryClient} from '@tanstack/react-query'
import {useApiUpdateMutation} from '../data/apiQueries'
import {type UserProfileDetails, UserProfileDetailsQueryKey} from './profile/userProfileDetails'

/** Only what changes is sent. */
type CommunityMemberChanges = {
  addedRoleIds?: string[]
  /** "pending" asks the member to represent the group; only they can say yes. */
  ambassadorStatus?: 'active' | 'pending' | null
  communityId: string
  /** By default oneself. */
  memberUserId?: string
  removedRoleIds?: string[]
  title?: string
  type: 'communityMember'
}

/** Changes one member of a group, and what is known here of their roles. */
export const useUpdateCommunityMemberMutation = (communityId: string, userId: string) => {
  const queryClient = useQueryClient()
  return useApiUpdateMutation<unknown, CommunityMemberChanges>({
    networkMode: 'always',
    onSuccess: (_, {addedRoleIds = [], removedRoleIds = []}) => {
      queryClient.setQueryData<UserProfileDetails | null>(
        UserProfileDetailsQueryKey(communityId, userId),
        details =>
          details?.roleIds
            ? {
                ...details,
                roleIds: [
                  ...details.roleIds.filter(roleId => !removedRoleIds.includes(roleId)),
                  ...addedRoleIds,
                ],
              }
            : details,
      )
    },
  })
}
