import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useGroupMembers} from '@/model/members/useGroupMembers'

/** Whether the group becomes inactive when the signed-in user leaves it. */
export const useIsLastMember = (communityId: string) => {
  const members = useGroupMembers(communityId)
  const userId = useSelector(selectActiveUserId)
  const {countActiveMembers = 0} = useCommunityProfile(communityId)?.metrics ?? {}
  // Members load gradually, so a list with one member may be incomplete.
  const isAlone = Object.keys(members).length === 1 && countActiveMembers <= 1
  return isAlone && members[userId]?.isLead === true
}
