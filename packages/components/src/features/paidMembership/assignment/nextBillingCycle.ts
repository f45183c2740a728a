import {formatOrdinalDay} from '@/model/payments/dayTexts'
import type {MembershipPlanRecord, SubscriptionRecord} from '@/model/payments/membershipRecords'
import {SharedMembershipTierUtils, StripeSubscriptionHelper} from '@/model/payments/membershipRules'

/** A member's next billing day; empty without an active paid subscription. */
export const findNextBillingCycle = (
  {currentPeriodEndTimestamp: end = 0, status = ''}: SubscriptionRecord = {},
  plan: MembershipPlanRecord | undefined,
) =>
  StripeSubscriptionHelper.IsActiveStatus(status) &&
  end > Date.now() &&
  !SharedMembershipTierUtils.IsFree(plan)
    ? formatOrdinalDay(end)
    : ''
