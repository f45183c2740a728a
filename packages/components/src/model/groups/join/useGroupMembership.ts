import {useSelector} from 'react-redux'
import {
  selectActiveUserCommunityIds,
  selectProspectiveCommunityIdsSet,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {GroupMembership} from './GroupMembership'

const selectGroupMembership = (state: UserSettingsRootState, communityId: string) => {
  if (!communityId) return GroupMembership.NONE
  if (selectActiveUserCommunityIds(state).includes(communityId)) return GroupMembership.MEMBER
  return selectProspectiveCommunityIdsSet(state).has(communityId)
    ? GroupMembership.INTERESTED
    : GroupMembership.NONE
}

export const useGroupMembership = (communityId: string): GroupMembership =>
  useSelector((state: UserSettingsRootState) => selectGroupMembership(state, communityId))
