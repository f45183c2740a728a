import type {MembershipPlanRecord} from './membershipRecords'

/** What a plan costs, as its buyer reads it: the back end charges nobody who has read something else. */
export const readPlanTerms = ({firstIntervalAdjustment, price = {}}: MembershipPlanRecord) => ({
  amountInCents: price.amountInCents ?? 0,
  initiationFeeInCents: firstIntervalAdjustment?.amountInCents ?? 0,
  interval: price.interval ?? 'month',
  intervalCount: price.intervalCount ?? 1,
})
