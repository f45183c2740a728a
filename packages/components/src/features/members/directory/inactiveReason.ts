import type {CommunityMemberRecord} from '../../groups/communityRecords'
import type {MembershipStatusRecord} from '../../payments/membershipRecords'
import {ResolvePaidMembershipStatus} from '../../payments/membershipRules'
import {englishTexts} from '../englishTexts'
import {SharedCommunityMemberUtils} from '../inactivity'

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
