import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useGroupMembers} from '@/model/members/useGroupMembers'

/** Whether a group rests once the person on this device has left it. */
export const useIsLastMember = (communityId: string) => {
  const members = useGroupMembers(communityId)
  const userId = useSelector(selectActiveUserId)
  const {countActiveMembers = 0} = useCommunityProfile(communityId)?.metrics ?? {}
  // The list grows while the members arrive.
  const isAlone = Object.keys(members).length === 1 && countActiveMembers <= 1
  return isAlone && members[userId]?.isLead === true
}
