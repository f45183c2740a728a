import type {MembershipPlanRecord} from './membershipRecords'

/**
 * The price shown to the buyer. The back end compares it, and rejects the purchase if the plan has
 * changed.
 */
export const readPlanTerms = ({firstIntervalAdjustment, price = {}}: MembershipPlanRecord) => ({
  amountInCents: price.amountInCents ?? 0,
  initiationFeeInCents: firstIntervalAdjustment?.amountInCents ?? 0,
  interval: price.interval ?? 'month',
  intervalCount: price.intervalCount ?? 1,
})
