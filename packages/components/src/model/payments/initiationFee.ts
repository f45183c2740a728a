import type {MembershipPlanRecord, SubscriptionRecord} from './membershipRecords'

/** A member's subscription to a group, with its plan. */
export type HeldPlan = {plan: MembershipPlanRecord | null; subscription: SubscriptionRecord}

/**
 * The initiation fee that a subscriber's next payment includes: the one agreed for them, or the
 * plan's own if they haven't paid yet. It never increases.
 */
export const findInitiationFee = (
  {firstIntervalAdjustment, id = ''}: MembershipPlanRecord,
  {plan, subscription: {initiationFees, priceId, status}}: HeldPlan,
) => {
  const fee = firstIntervalAdjustment?.amountInCents ?? 0
  const isFree = !plan?.price?.amountInCents && id !== priceId
  const isFirstPayment = status === 'trialing' || isFree
  return Math.min(fee, initiationFees?.[id] ?? (isFirstPayment ? fee : 0))
}

/**
 * The plan with the initiation fee that this subscriber would still pay. A plan that was paid once
 * keeps its original fee.
 */
export const withRemainingFee = (
  plan: MembershipPlanRecord,
  held: HeldPlan,
): MembershipPlanRecord => {
  const {priceId, status} = held.subscription
  const isOneTimePaid = plan.id === priceId && status !== 'trialing' && !plan.price?.amountInCents
  if (isOneTimePaid) return plan
  return {...plan, firstIntervalAdjustment: {amountInCents: findInitiationFee(plan, held)}}
}
