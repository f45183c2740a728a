import {
  type MembershipPlanRecord,
  PriceAssignmentSource,
  ReservedPlanId,
  type SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {SharedMembershipTierUtils} from '@/model/payments/membershipRules'

/** What the sheet's final button does. */
export const PaywallAction = {
  CHANGE_SUBSCRIPTION_PRICE: 0,
  FREE_TO_PAID: 1,
  NONE: 2,
  REQUEST_APPROVAL: 3,
  START_SUBSCRIPTION: 4,
  UPGRADE_SUBSCRIPTION: 5,
} as const
export type PaywallAction = (typeof PaywallAction)[keyof typeof PaywallAction]

type Plan = MembershipPlanRecord

/** With a role, only the plans that grant it. */
export const findShownPlans = (plans: readonly Plan[], roleId = '') =>
  roleId
    ? plans.filter(
        ({roleIds = {}}) =>
          roleId in roleIds && Object.values(roleIds).some(isGranted => isGranted),
      )
    : plans

/** The chosen plan, by default the first. Undefined if the chosen plan has been removed. */
export const findSelectedPlan = (shownPlans: readonly Plan[], planId: string): Plan | undefined =>
  planId ? shownPlans.find(({id}) => id === planId) : shownPlans[0]

/** Whether the user hasn't chosen a membership yet. The group may have assigned a default one. */
export const isFirstMembership = (subscription: SubscriptionRecord | null) =>
  !subscription ||
  subscription.source === PriceAssignmentSource.Default ||
  subscription.priceId === ReservedPlanId.FREE

export const decideAction = ({
  currentPlan,
  selectedPlan,
  subscription,
}: {
  currentPlan: Plan | null
  selectedPlan: Plan | undefined
  subscription: SubscriptionRecord | null
}): PaywallAction => {
  const {IsFree} = SharedMembershipTierUtils
  if (!selectedPlan) return PaywallAction.NONE
  if (selectedPlan.requiresApproval) return PaywallAction.REQUEST_APPROVAL
  if (isFirstMembership(subscription)) return PaywallAction.START_SUBSCRIPTION
  if (IsFree(currentPlan) && !IsFree(selectedPlan)) return PaywallAction.FREE_TO_PAID
  const isOtherInterval = currentPlan?.price?.interval !== selectedPlan.price?.interval
  const isMoreExpensive =
    (currentPlan?.price?.amountInCents ?? 0) < (selectedPlan.price?.amountInCents ?? 0)
  return isMoreExpensive && !isOtherInterval
    ? PaywallAction.UPGRADE_SUBSCRIPTION
    : PaywallAction.CHANGE_SUBSCRIPTION_PRICE
}

const paidActions: readonly PaywallAction[] = [
  PaywallAction.FREE_TO_PAID,
  PaywallAction.START_SUBSCRIPTION,
  PaywallAction.UPGRADE_SUBSCRIPTION,
]

/** Whether the sheet needs a card before the user can finish. */
export const isPaymentRequired = (selectedPlan: Plan | undefined, action: PaywallAction) =>
  selectedPlan !== undefined &&
  !SharedMembershipTierUtils.IsFree(selectedPlan) &&
  paidActions.includes(action)

export const isOneTimeCharge = (plan: Plan | null | undefined) =>
  !plan?.price?.amountInCents && (plan?.firstIntervalAdjustment?.amountInCents ?? 0) > 0

/** When billing starts; 0 for today. */
export const findBillingStart = ({
  action,
  currentPlan,
  subscription,
  trialEnd,
}: {
  action: PaywallAction
  currentPlan: Plan | null
  subscription: SubscriptionRecord | null
  trialEnd: number
}) => {
  if (action === PaywallAction.UPGRADE_SUBSCRIPTION) return 0
  const periodEnd = subscription?.currentPeriodEndTimestamp ?? 0
  if (periodEnd && !SharedMembershipTierUtils.IsFree(currentPlan)) return periodEnd
  return trialEnd > Date.now() ? trialEnd : 0
}
