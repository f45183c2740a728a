import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useRef} from 'react'
import {PrivateInfoQueryKey} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {
  InvalidateUserProfileDetails,
  type UserProfileDetails,
  UserProfileDetailsQueryKey,
} from '@/model/members/profile/userProfileDetails'

/**
 * Reloads a user's private answers and profile details when they start or stop belonging to the
 * group. Leaders can read the answers and write to the user from the join request until the user
 * leaves or withdraws it, and the cache may hold a result from before.
 */
export const useRefreshPrivateAnswers = (
  communityId: string,
  memberId: string,
  isInGroup: boolean,
) => {
  const queryClient = useQueryClient()
  const wasInGroup = useRef(false)
  useEffect(() => {
    const queryKey = PrivateInfoQueryKey(communityId, memberId)
    // Before the request, reading the answers fails or returns nothing.
    if (isInGroup) {
      void queryClient.invalidateQueries(
        {predicate: ({state}) => !state.data, queryKey},
        {cancelRefetch: false},
      )
    }
    const details = queryClient.getQueryData<UserProfileDetails>(
      UserProfileDetailsQueryKey(communityId, memberId),
    )
    const hasLeft = wasInGroup.current && !isInGroup
    if (hasLeft || (isInGroup && details && !details.canSendMessage)) {
      InvalidateUserProfileDetails(queryClient, memberId)
    }
    if (hasLeft) void queryClient.resetQueries({queryKey})
    wasInGroup.current = isInGroup
  }, [communityId, isInGroup, memberId, queryClient])
}
