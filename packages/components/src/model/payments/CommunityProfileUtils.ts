import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {addDays} from '@/model/time/dates'
import {MINUTE} from '@/model/time/durations'
import {type MembershipStatusRecord, PaidMembershipStatus} from './membershipRecords'
import {IsActiveMembershipStatus, ResolvePaidMembershipStatus} from './membershipRules'
import type {StripeUserRecord} from './paymentRecords'

type Profile = CommunityProfileRecord | null | undefined

type TrialInputs = {
  communityProfile: Profile
  invite?: Pick<PersonalInvite, 'membership'> | null
  member: CommunityMemberRecord | null | undefined
  /** The user's membership: after a trial or a payment, there is no further trial. */
  membership?: MembershipStatusRecord | null
  stripeUser: StripeUserRecord | null | undefined
}

const minutesPerDay = 24 * 60
/** Up to an hour beyond a whole number of days isn't counted as another day. */
const graceInMinutes = 60

/** Rules about memberships, based on the group's public profile. */
export const CommunityProfileUtils = {
  /** in whole days */
  FreeTrialDuration: (inputs: TrialInputs) => {
    const end = CommunityProfileUtils.FreeTrialEndTimestamp(inputs)
    if (!end) return 0
    const minutes = Math.trunc((end - Date.now()) / MINUTE)
    const counted = minutes > graceInMinutes ? minutes - graceInMinutes : minutes
    return Math.max(0, Math.ceil(counted / minutesPerDay))
  },

  /**
   * 0 without a trial. An admin's override comes before the invite's trial, which comes before the
   * group's.
   */
  FreeTrialEndTimestamp: (inputs: TrialInputs) => {
    const {communityProfile, invite, member, membership, stripeUser} = inputs
    const joined = member?.timestampFirstJoined ?? member?.joinTimestamp ?? Date.now()
    const override = stripeUser?.freeTrialOverrides?.[communityProfile?.communityId ?? '']
    if ((override?.freeTrialEnd ?? 0) > Date.now()) return override?.freeTrialEnd ?? 0
    const status = ResolvePaidMembershipStatus(membership)
    if (status === PaidMembershipStatus.TRIALING) return membership?.currentPeriodEndTimestamp ?? 0
    if (status !== PaidMembershipStatus.NONE) return 0
    if (override?.freeTrialNumDays) return addDays(joined, override.freeTrialNumDays)

    if (invite?.membership?.freeTrialEnd) return invite.membership.freeTrialEnd
    const days =
      invite?.membership?.freeTrialDurationDays || communityProfile?.freeTrialNumDays || 0
    // Members who joined before the membership launched start their trial at the launch.
    const start = Math.max(communityProfile?.membershipLaunchedAt ?? 0, joined)
    return days && addDays(start, days)
  },

  HasRequiredMembership: (profile: Profile) => profile?.membershipType === 'required',

  HasSupportingMembership: (profile: Profile) => profile?.membershipType === 'supporting',

  /** Whether joining starts a free trial. */
  RequiresFreeTrialMembership: (inputs: TrialInputs) =>
    CommunityProfileUtils.HasRequiredMembership(inputs.communityProfile) &&
    CommunityProfileUtils.FreeTrialDuration(inputs) > 0,

  /** Whether joining requires a plan that is paid immediately. */
  RequiresMembershipToJoin: ({role, ...inputs}: TrialInputs & {role?: RoleRecord | null}) =>
    !role?.benefits?.paidMembershipExempt &&
    !IsActiveMembershipStatus(ResolvePaidMembershipStatus(inputs.membership)) &&
    CommunityProfileUtils.HasRequiredMembership(inputs.communityProfile) &&
    CommunityProfileUtils.FreeTrialDuration(inputs) === 0,

  Timezone: (profile: Profile) => profile?.timezone || 'America/New_York',
}
