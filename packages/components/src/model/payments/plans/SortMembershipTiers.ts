import type {MembershipPlanRecord} from '../membershipRecords'
import {SharedMembershipTierUtils} from '../membershipRules'

/** A place chosen by the group counts among the prices: plan 5 stands before one of 300 cents. */
const placeOf = (plan: MembershipPlanRecord) => {
  if (typeof plan.order === 'number') return plan.order
  if (plan.primary) return Number.MIN_SAFE_INTEGER
  if (plan.requiresApproval) return Number.MAX_SAFE_INTEGER - 1
  if (plan.userVisible === false) return Number.MAX_SAFE_INTEGER
  return SharedMembershipTierUtils.IsFree(plan) ? 0 : (plan.price?.amountInCents ?? 0)
}

export const SortMembershipTiers = <Plan extends MembershipPlanRecord>(plans: readonly Plan[]) =>
  [...plans].sort((one, other) => placeOf(one) - placeOf(other))
