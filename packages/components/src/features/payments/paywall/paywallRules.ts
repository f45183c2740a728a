import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {type MembershipStatusRecord, PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {
  IsActiveMembershipStatus,
  IsUnpaidMembershipStatus,
  ResolvePaidMembershipStatus,
} from '@/model/payments/membershipRules'
import type {StripeUserRecord} from '@/model/payments/paymentRecords'
import type {RoleRecord} from '@/model/roles/roleRecords'
import type {TextKey} from '@/translations/textKeys'

export type PaywallInputs = {
  communityProfile: CommunityProfileRecord | null | undefined
  /** One of the user's roles is exempt from paying. */
  isExempt: boolean
  member: CommunityMemberRecord | undefined
  membership: MembershipStatusRecord | null
  /** A role that the user gets with an invite. It may be exempt from paying. */
  roleOverride?: RoleRecord | null
  stripeUser: StripeUserRecord | null
}

const {CANCELED_UNPAID, NONE, PAST_DUE_UNPAID, TRIAL_EXPIRED, TRIALING, UNKNOWN} =
  PaidMembershipStatus

/** Whether the user has to buy a membership before using the group. */
export const isPaywallDue = (inputs: PaywallInputs) => {
  const {communityProfile, isExempt, member, membership, roleOverride, stripeUser} = inputs
  if (isExempt || roleOverride?.benefits?.paidMembershipExempt) return false
  const acceptedIds = Object.keys(communityProfile?.membershipAcceptedProductIds ?? {})
  const hasPlans = Object.keys(communityProfile?.membershipPlans ?? {}).length > 0
  const isFree =
    CommunityProfileUtils.HasSupportingMembership(communityProfile) ||
    acceptedIds.length === 0 ||
    !hasPlans
  if (isFree || acceptedIds.some(id => id in (stripeUser?.provisionedProducts ?? {}))) return false

  const status = ResolvePaidMembershipStatus(membership)
  if (IsActiveMembershipStatus(status)) return false
  // Former subscribers, and users whose trial has expired, get no new trial.
  if (IsUnpaidMembershipStatus(status) && status !== NONE && status !== UNKNOWN) return true
  return CommunityProfileUtils.FreeTrialDuration({communityProfile, member, stripeUser}) === 0
}

/** Why the user's membership has ended; undefined if it hasn't. */
const getEndReason = (status: PaidMembershipStatus): TextKey | undefined => {
  if (status === TRIAL_EXPIRED) return 'memberships:duesWhyTrialEnded'
  const isOver = status === CANCELED_UNPAID || status === PAST_DUE_UNPAID
  return isOver ? 'memberships:duesWhyEnded' : undefined
}

/** Why the user has to buy a membership; undefined if it is optional. */
export const getPaywallReason = (
  communityProfile: CommunityProfileRecord | null,
  status: PaidMembershipStatus,
): TextKey | undefined => {
  const isDue = status === NONE && CommunityProfileUtils.HasRequiredMembership(communityProfile)
  return getEndReason(status) ?? (isDue ? 'memberships:duesWhyRequired' : undefined)
}

/** Whether to offer the user a membership. */
export const canUpgrade = ({communityProfile, isExempt, membership}: PaywallInputs) => {
  if (isExempt) return false
  const status = ResolvePaidMembershipStatus(membership)
  if (status === TRIALING) return true
  return status === NONE && CommunityProfileUtils.HasSupportingMembership(communityProfile)
}
