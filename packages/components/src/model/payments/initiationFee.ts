import type {MembershipPlanRecord, SubscriptionRecord} from './membershipRecords'

/** What somebody has of a group's plans. */
export type HeldPlan = {plan: MembershipPlanRecord | null; subscription: SubscriptionRecord}

/**
 * What the next payment costs beside the plan's price, for whoever has a subscription: the fee that was settled
 * for them, or the plan's own as long as they have paid for none. It never rises again.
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
 * The plan as its price is read by whoever would pay it: next time, or, where it was paid once and for all, as
 * it was.
 */
export const withOwnFee = (plan: MembershipPlanRecord, held: HeldPlan): MembershipPlanRecord => {
  const {priceId, status} = held.subscription
  const isPaidForGood = plan.id === priceId && status !== 'trialing' && !plan.price?.amountInCents
  if (isPaidForGood) return plan
  return {...plan, firstIntervalAdjustment: {amountInCents: findInitiationFee(plan, held)}}
}
