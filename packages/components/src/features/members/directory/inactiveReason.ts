import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {SharedCommunityMemberUtils} from '@/model/members/inactivity'
import type {MembershipStatusRecord} from '@/model/payments/membershipRecords'
import {ResolvePaidMembershipStatus} from '@/model/payments/membershipRules'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

const unpaidReasons: Partial<Record<string, TextKey>> = {
  canceled_unpaid: 'members:membershipCanceled',
  none: 'members:noMembership',
  past_due_unpaid: 'members:membershipPastDue',
  trial_expired: 'members:trialExpired',
  unknown: 'members:noMembership',
}

/** Why a member is hidden from the others; '' if unknown. */
export const findInactiveReason = (
  communityId: string,
  member: CommunityMemberRecord | undefined,
  status: MembershipStatusRecord | undefined,
) => {
  const {InactiveThresholdInDays, WasRecentlyActive} = SharedCommunityMemberUtils
  const reason = status && unpaidReasons[ResolvePaidMembershipStatus(status)]
  if (reason) return t(reason)
  if (WasRecentlyActive(communityId, member)) return ''
  return t('members:inactiveForDays', {days: InactiveThresholdInDays(communityId)})
}
