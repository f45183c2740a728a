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
import {selectUserAssignedPlan} from '@/model/payments/plans/planSelectors'
import {selectStripeUser, selectUserMembershipStatus} from '@/model/payments/stripeSelectors'
import {useRoleDetailsQuery} from '@/model/roles/roleQueries'
import type {RootState} from '@/model/store/RootState'
import {selectIsSbEnabled, selectIsZorviAdminLoading} from '@/model/store/uiSelectors'
import {useClock} from '@/model/time/useClock'

export type JoinInputs = {
  communityProfile?: CommunityProfileRecord | null
  /** Ignores a pending request to join. */
  hideCancelButton?: boolean
  invite?: PersonalInvite
  membership: GroupMembership
}

/**
 * A personal invitation that was sent to another user counts as an ordinary invite link. For visitors,
 * this is only known after they have signed in.
 */
const useOwnInvite = (invite: PersonalInvite | undefined) => {
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const inviteIds = useSelector(selectPersonalInviteIds)
  if (invite?.type !== 'personal' || !isSignedIn || inviteIds.includes(invite.inviteId ?? '')) {
    return invite
  }
  return {...invite, type: 'share'}
}

/** How the user can join a group, and the data that this depends on. */
export const useJoinSituation = ({
  communityProfile,
  hideCancelButton = false,
  invite: originalInvite,
  membership,
}: JoinInputs) => {
  const invite = useOwnInvite(originalInvite)
  const communityId = communityProfile?.communityId ?? ''
  const userId = useSelector(selectActiveUserId)
  const fullName = useSelector(selectActiveUserFullName)
  const mustRequestToJoin = useSelector(selectIsSbEnabled)
  const areClaimsLoading = useSelector(selectIsZorviAdminLoading)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const hasRequested = useSelector((state: RootState) =>
    selectProspectiveCommunityIdsSet(state).has(communityId),
  )
  const assignedPlan = useSelector((state: RootState) => selectUserAssignedPlan(state, communityId))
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
    retry,
    showPaywall,
  } = useActiveUserPaidMembershipStatus({
    communityProfile,
    roleOverride: invitedRole.data?.role,
  })

  const trial = {communityProfile, invite, member, membership: paidMembership, stripeUser}
  // Only users who have to pay afterwards see a free trial.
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
      // While this loads, a former leader must not be told that the group is inactive.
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
    /** Whether all data about the signed-in user has loaded. */
    hasLoadedUserData:
      userId !== '' && hasSettings && !areClaimsLoading && isPaymentKnown && !invitedRole.isLoading,
    /** Whether the user's groups or the payment requirements are still loading. */
    isLoading: !isPaymentKnown || !isMembershipKnown,
    isMembershipKnown,
    isGroupInactive,
    onStartMembership,
    /** Set if loading the payment requirements has failed. */
    retry,
    showPaywall,
    userId,
  }
}

export type JoinSituation = ReturnType<typeof useJoinSituation>
