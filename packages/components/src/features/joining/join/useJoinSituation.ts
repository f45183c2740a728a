import {useSelector} from 'react-redux'
import {useActiveUserPaidMembershipStatus} from '@/features/payments/paywall/useActiveUserPaidMembershipStatus'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserFullName,
  selectPersonalInviteIds,
  selectProspectiveCommunityIdsSet,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {selectCommunityMember} from '@/model/groups/communitiesSelectors'
import type {GroupMembership} from '@/model/groups/join/GroupMembership'
import {chooseJoinAction, ResolveNewMemberApprovalPolicy} from '@/model/groups/join/joinRules'
import {isInactiveProfile} from '@/model/groups/leaving/isInactiveProfile'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {selectActiveUserAssignedMembershipPlan} from '@/model/payments/plans/planSelectors'
import {selectStripeUser, selectUserMembershipStatus} from '@/model/payments/stripeSelectors'
import {useRoleDetailsQuery} from '@/model/roles/roleQueries'
import type {RootState} from '@/model/store/RootState'
import {selectIsSbEnabled, selectIsZorviAdminLoading} from '@/model/store/uiSelectors'
import {useClock} from '@/model/time/useClock'

export type JoinInputs = {
  communityProfile?: CommunityProfileRecord | null
  /** No request to join counts as pending here. */
  hideCancelButton?: boolean
  invite?: PersonalInvite
  membership: GroupMembership
}

/**
 * A personal invitation in somebody else's hands is a link like any other. Whether it is their own,
 * visitors can tell only once they have signed in.
 */
const useOwnInvite = (invite: PersonalInvite | undefined) => {
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const inviteIds = useSelector(selectPersonalInviteIds)
  if (invite?.type !== 'personal' || !isSignedIn || inviteIds.includes(invite.inviteId ?? '')) {
    return invite
  }
  return {...invite, type: 'share'}
}

/** All that decides how the person on this device may come into a group. */
export const useJoinSituation = ({
  communityProfile,
  hideCancelButton = false,
  invite: givenInvite,
  membership,
}: JoinInputs) => {
  const invite = useOwnInvite(givenInvite)
  const communityId = communityProfile?.communityId ?? ''
  const userId = useSelector(selectActiveUserId)
  const fullName = useSelector(selectActiveUserFullName)
  const mustRequestToJoin = useSelector(selectIsSbEnabled)
  const areClaimsLoading = useSelector(selectIsZorviAdminLoading)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const hasRequested = useSelector((state: RootState) =>
    selectProspectiveCommunityIdsSet(state).has(communityId),
  )
  const assignedPlan = useSelector(selectActiveUserAssignedMembershipPlan)
  const paidMembership = useSelector((state: RootState) =>
    selectUserMembershipStatus(state, communityId),
  )
  const stripeUser = useSelector(selectStripeUser)
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const invitedRole = useRoleDetailsQuery({communityId, roleId: invite?.roleId ?? ''})
  const {
    isBanned,
    isExempt: isExemptByRole,
    isKnown: isPaymentKnown,
    mayLeadAgain,
    onStartMembership,
    showPaywall,
  } = useActiveUserPaidMembershipStatus({
    communityProfile,
    roleOverride: invitedRole.data?.role,
  })

  const trial = {communityProfile, invite, member, membership: paidMembership, stripeUser}
  // A trial is promised to those alone who have to pay after it.
  const isExempt = isExemptByRole || invitedRole.data?.role?.benefits?.paidMembershipExempt
  const freeTrialDays = useClock(() =>
    !isExempt && CommunityProfileUtils.RequiresFreeTrialMembership(trial)
      ? CommunityProfileUtils.FreeTrialDuration(trial)
      : 0,
  )
  const approvalPolicy = ResolveNewMemberApprovalPolicy(communityProfile?.newMemberApprovalPolicy)
  const isGroupInactive = isInactiveProfile(communityProfile ?? {})
  const isMembershipKnown = userId === '' || hasSettings
  const hasPendingRequest = !hideCancelButton && hasRequested && !assignedPlan

  return {
    action: chooseJoinAction({
      approvalPolicy,
      communityId,
      hasFreeTrial: freeTrialDays > 0,
      hasPendingRequest,
      invite,
      isGroupFull: communityProfile?.isGroupFull ?? false,
      mustRequestToJoin,
      isGroupInactive,
      // Nobody is turned away from their own group while the answer is on its way.
      mayLeadAgain: mayLeadAgain || !isPaymentKnown,
      membership,
      showPaywall,
    }),
    approvalPolicy,
    canDecline: invite?.type === 'personal' && userId !== '',
    communityId,
    freeTrialDays,
    fullName,
    hasPendingRequest,
    isBanned,
    /** Nothing that decides is still on its way. */
    isKnown:
      userId !== '' && hasSettings && !areClaimsLoading && isPaymentKnown && !invitedRole.isLoading,
    /** Whether the person belongs to the group, or it asks for a membership, is still on its way. */
    isLoading: !isPaymentKnown || !isMembershipKnown,
    isMembershipKnown,
    isResting: isGroupInactive,
    onStartMembership,
    showPaywall,
    userId,
  }
}

export type Situation = ReturnType<typeof useJoinSituation>
