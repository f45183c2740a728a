import {formatOrdinalDay} from '@/model/payments/dayTexts'
import type {MembershipPlanRecord, SubscriptionRecord} from '@/model/payments/membershipRecords'
import {SharedMembershipTierUtils, StripeSubscriptionHelper} from '@/model/payments/membershipRules'

/** A member's next billing day; empty without a paid subscription that renews. */
export const findNextBillingCycle = (
  {
    cancelAtPeriodEnd = false,
    currentPeriodEndTimestamp: end = 0,
    paused = false,
    status = '',
  }: SubscriptionRecord = {},
  plan: MembershipPlanRecord | undefined,
) =>
  StripeSubscriptionHelper.IsActiveStatus(status) &&
  !cancelAtPeriodEnd &&
  !paused &&
  end > Date.now() &&
  !SharedMembershipTierUtils.IsFree(plan)
    ? formatOrdinalDay(end)
    : ''
