import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {findSuccessor} from '@/model/groups/leaving/findSuccessor'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {useGroupMembershipStatuses} from '@/model/payments/useGroupMembershipStatuses'
import {useTranslation} from '@/translations/useTranslation'
import {useIsLastMember} from './useIsLastMember'

/** Tells a group's only admin who leads it once they have left, or that nobody will; '' for everybody else. */
export const useSuccessorNote = (communityId: string) => {
  const {t} = useTranslation()
  const members = useGroupMembers(communityId)
  const userId = useSelector(selectActiveUserId)
  const isLastMember = useIsLastMember(communityId)
  const hasDues = CommunityProfileUtils.HasRequiredMembership(useCommunityProfile(communityId))
  const standings = useGroupMembershipStatuses(
    hasDues && members[userId]?.isLead ? communityId : '',
  )
  const successorId = findSuccessor(members, userId, standings)
  if (isLastMember) return t('groupSettings:lastMember')
  const name = successorId && members[successorId]?.fullName
  return name ? t('groupSettings:successor', {name}) : ''
}
