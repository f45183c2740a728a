import {selectAllUserProfiles} from '@/model/auth/profiles/userProfilesSelectors'
import {
  selectActiveCommunityId,
  selectCommunityAlumni,
  selectCommunityMember,
} from '@/model/groups/communitiesSelectors'
import type {RootState} from '@/model/store/RootState'

/** The name that the active group knows, also of those who have left; profiles come one by one. */
export const selectPayerName = (state: RootState, userId: string) => {
  const communityId = selectActiveCommunityId(state)
  return (
    selectCommunityMember(state, communityId, userId)?.fullName ||
    selectCommunityAlumni(state)[communityId]?.[userId]?.fullName ||
    selectAllUserProfiles(state)[userId]?.fullName ||
    ''
  )
}
