import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useRef} from 'react'
import {PrivateInfoQueryKey} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {
  InvalidateUserProfileDetails,
  type UserProfileDetails,
  UserProfileDetailsQueryKey,
} from '@/model/members/profile/userProfileDetails'

/**
 * Whoever asks to join tells the group's leaders something and can be written to by them, until they
 * leave or take their request back. A leader may have looked before either.
 */
export const useCurrentAnswers = (communityId: string, memberId: string, isThere: boolean) => {
  const queryClient = useQueryClient()
  const wasThere = useRef(false)
  useEffect(() => {
    const queryKey = PrivateInfoQueryKey(communityId, memberId)
    // Before the request the back end refuses to tell, or there is nothing to be told.
    if (isThere) {
      void queryClient.invalidateQueries(
        {predicate: ({state}) => !state.data, queryKey},
        {cancelRefetch: false},
      )
    }
    const details = queryClient.getQueryData<UserProfileDetails>(
      UserProfileDetailsQueryKey(communityId, memberId),
    )
    const isGone = wasThere.current && !isThere
    if (isGone || (isThere && details && !details.canSendMessage)) {
      InvalidateUserProfileDetails(queryClient, memberId)
    }
    if (isGone) void queryClient.resetQueries({queryKey})
    wasThere.current = isThere
  }, [communityId, isThere, memberId, queryClient])
}
