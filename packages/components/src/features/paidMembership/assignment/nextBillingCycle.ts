import {formatOrdinalDay} from '@/model/payments/dayTexts'
import type {MembershipPlanRecord, SubscriptionRecord} from '@/model/payments/membershipRecords'
import {SharedMembershipTierUtils, StripeSubscriptionHelper} from '@/model/payments/membershipRules'

/** The day on which a member pays next; empty for those who don't. */
export const findNextBillingCycle = (
  {currentPeriodEndTimestamp: end = 0, status = ''}: SubscriptionRecord = {},
  plan: MembershipPlanRecord | undefined,
) =>
  StripeSubscriptionHelper.IsActiveStatus(status) &&
  end > Date.now() &&
  !SharedMembershipTierUtils.IsFree(plan)
    ? formatOrdinalDay(end)
    : ''
