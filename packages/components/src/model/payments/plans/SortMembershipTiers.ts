import type {MembershipPlanRecord} from '../membershipRecords'
import {SharedMembershipTierUtils} from '../membershipRules'

/**
 * A position chosen by the group is compared with prices: `order` 5 comes before a price of 300
 * cents.
 */
const sortKeyOf = (plan: MembershipPlanRecord) => {
  if (typeof plan.order === 'number') return plan.order
  if (plan.primary) return Number.MIN_SAFE_INTEGER
  if (plan.requiresApproval) return Number.MAX_SAFE_INTEGER - 1
  if (plan.userVisible === false) return Number.MAX_SAFE_INTEGER
  return SharedMembershipTierUtils.IsFree(plan) ? 0 : (plan.price?.amountInCents ?? 0)
}

export const SortMembershipTiers = <Plan extends MembershipPlanRecord>(plans: readonly Plan[]) =>
  [...plans].sort((one, other) => sortKeyOf(one) - sortKeyOf(other))
