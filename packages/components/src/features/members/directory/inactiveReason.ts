import type {CommunityMemberRecord} from '../../../model/groups/communityRecords'
import type {MembershipStatusRecord} from '../../../model/payments/membershipRecords'
import {ResolvePaidMembershipStatus} from '../../../model/payments/membershipRules'
import {englishTexts} from '../../../model/members/englishTexts'
import {SharedCommunityMemberUtils} from '../../../model/members/inactivity'

const unpaid: Partial<Record<string, string>> = {
  canceled_unpaid: englishTexts.membershipCanceled,
  none: englishTexts.noMembership,
  past_due_unpaid: englishTexts.membershipPastDue,
  trial_expired: englishTexts.trialExpired,
  unknown: englishTexts.noMembership,
}

/** Why a member is hidden from the others; '' where nothing tells. */
export const findInactiveReason = (
  communityId: string,
  member: CommunityMemberRecord | undefined,
  status: MembershipStatusRecord | undefined,
) => {
  const {InactiveThresholdInDays, WasRecentlyActive} = SharedCommunityMemberUtils
  const reason = status && unpaid[ResolvePaidMembershipStatus(status)]
  if (reason) return reason
  if (WasRecentlyActive(communityId, member)) return ''
  return englishTexts.inactiveForDays(InactiveThresholdInDays(communityId))
}
