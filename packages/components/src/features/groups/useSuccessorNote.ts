import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {findSuccessor} from '@/model/groups/leaving/findSuccessor'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {useGroupMembershipStatuses} from '@/model/payments/useGroupMembershipStatuses'
import {useTranslation} from '@/translations/useTranslation'
import {useIsLastMember} from './useIsLastMember'

/** Tells the group's only admin who will lead it after they leave, if anyone. Empty for everyone else. */
export const useSuccessorNote = (communityId: string) => {
  const {t} = useTranslation()
  const members = useGroupMembers(communityId)
  const userId = useSelector(selectActiveUserId)
  const isLastMember = useIsLastMember(communityId)
  const hasDues = CommunityProfileUtils.HasRequiredMembership(useCommunityProfile(communityId))
  const membershipStatuses = useGroupMembershipStatuses(
    hasDues && members[userId]?.isLead ? communityId : '',
  )
  const successorId = findSuccessor(members, userId, membershipStatuses)
  if (isLastMember) return t('groupSettings:lastMember')
  const name = successorId && members[successorId]?.fullName
  return name ? t('groupSettings:successor', {name}) : ''
}
