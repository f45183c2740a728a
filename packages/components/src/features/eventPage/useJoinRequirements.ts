import {useSelector} from 'react-redux'
import {useActiveUserPaidMembershipStatus} from '@/features/payments/paywall/useActiveUserPaidMembershipStatus'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import type {EventRecord} from '@/model/events/eventRecords'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {CommunityIds} from '@/model/events/rules/eventRights'
import {selectCommunityMember} from '@/model/groups/communitiesSelectors'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {useGroupMembership} from '@/model/groups/join/useGroupMembership'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {selectStripeUser, selectUserMembershipStatus} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'

type JoinRequirementsInput = {
  context?: 'memberEvent' | 'publicEvent'
  event: EventRecord
  invite?: PersonalInvite | null
}

/** What the event's group requires before a user can join. */
export const useJoinRequirements = ({context, event, invite}: JoinRequirementsInput) => {
  const communityId = event.communityId ?? ''
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const isStaff = useSelector(selectIsZorviAdmin)
  const membership = useGroupMembership(communityId)
  const profile = useCommunityProfile(communityId)
  const {communityState, userId} = useEventViewer()
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const paidMembership = useSelector((state: RootState) =>
    selectUserMembershipStatus(state, communityId),
  )
  const stripeUser = useSelector(selectStripeUser)
  // Members whose trial has ended count as non-members until they pay.
  const {showPaywall} = useActiveUserPaidMembershipStatus({communityProfile: profile})
  const role = communityState?.communityRoles?.find(({id}) => id === invite?.roleId)
  return {
    communityId,
    isAdmin: !!profile?.leadUserIds?.[userId],
    isInGroup: membership === GroupMembership.MEMBER,
    isMemberOrCollabMember:
      CommunityIds(event).some(
        id => communityIds.includes(id) && !(id === communityId && showPaywall),
      ) ||
      (isStaff && context !== 'publicEvent'),
    membership,
    profile,
    requiresManualApprovalToJoin: profile?.newMemberApprovalPolicy === 'manual',
    requiresPaidMembership: CommunityProfileUtils.RequiresMembershipToJoin({
      communityProfile: profile,
      invite,
      member,
      membership: paidMembership,
      role,
      stripeUser,
    }),
  }
}
