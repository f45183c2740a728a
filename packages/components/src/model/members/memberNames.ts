import {selectAllUserProfiles} from '@/model/auth/profiles/userProfilesSelectors'
import {
  selectActiveCommunityId,
  selectCommunityAlumni,
  selectCommunityMember,
} from '@/model/groups/communitiesSelectors'
import type {RootState} from '@/model/store/RootState'

/**
 * The name of a member or former member of the active group. Group records come first, because
 * profiles are loaded one at a time.
 */
export const selectPayerName = (state: RootState, userId: string) => {
  const communityId = selectActiveCommunityId(state)
  return (
    selectCommunityMember(state, communityId, userId)?.fullName ||
    selectCommunityAlumni(state)[communityId]?.[userId]?.fullName ||
    selectAllUserProfiles(state)[userId]?.fullName ||
    ''
  )
}
