import {DAY} from '@/model/time/durations'
import {
  type MembershipPlanRecord,
  type MembershipStatusRecord,
  PaidMembershipStatus,
  ReservedPlanId,
  type SubscriptionRecord,
} from './membershipRecords'

/** Days for which a membership stays valid after a failed payment. */
const pastDueGrace = 14

const {ACTIVE, CANCELED_UNPAID, CANCELED_USER, NONE, PAST_DUE, PAST_DUE_UNPAID} =
  PaidMembershipStatus
const {PAUSED, TRIAL_EXPIRED, TRIALING, UNKNOWN} = PaidMembershipStatus

const activeStatuses = new Set<string>([ACTIVE, CANCELED_USER, PAST_DUE, PAUSED, TRIALING])
const unpaidStatuses = new Set<string>([
  CANCELED_UNPAID,
  NONE,
  PAST_DUE_UNPAID,
  TRIAL_EXPIRED,
  UNKNOWN,
])

/** The free plan doesn't count as a paid membership. */
export const ResolvePaidMembershipStatus = (
  record: MembershipStatusRecord | null | undefined,
): PaidMembershipStatus => (record?.priceId === ReservedPlanId.FREE ? NONE : record?.status || NONE)

export const IsActiveMembershipStatus = (status: string) => activeStatuses.has(status)

/** Unknown statuses count as neither active nor unpaid. */
export const IsUnpaidMembershipStatus = (status: string) => unpaidStatuses.has(status)

/** Interprets the payment provider's subscription statuses. */
export const StripeSubscriptionHelper = {
  IsActiveStatus: (status: string) => ['active', 'past_due', 'trialing'].includes(status),

  IsTerminalStatus: (status: string) =>
    ['canceled', 'incomplete_expired', 'unpaid'].includes(status),

  /** Whether the subscription currently entitles the member to its product. */
  IsValidForProvisioning: ({
    currentPeriodEndTimestamp: end = 0,
    currentPeriodStartTimestamp: start = 0,
    priceId,
    productId,
    status,
  }: SubscriptionRecord) => {
    const now = Date.now()
    if (!priceId || !productId || now < start || now > end) return false
    if (status === 'past_due') return Math.floor((now - start) / DAY) < pastDueGrace
    return status === 'active' || status === 'trialing'
  },

  /** The valid subscription of a product, or else the one that ended last. */
  ResolveBestSubscriptionForProduct: (
    productId: string,
    subscriptions: Record<string, SubscriptionRecord>,
  ): SubscriptionRecord | null => {
    const candidates = Object.values(subscriptions).filter(one => one.productId === productId)
    const valid = candidates.findLast(StripeSubscriptionHelper.IsValidForProvisioning)
    const endOf = (one: SubscriptionRecord | null) => one?.currentPeriodEndTimestamp ?? 0
    return (
      valid ??
      candidates.reduce<SubscriptionRecord | null>(
        (latest, one) => (endOf(one) >= endOf(latest) ? one : latest),
        null,
      )
    )
  },
}

export const SharedMembershipTierUtils = {
  IsFree: (plan: MembershipPlanRecord | null | undefined) =>
    !!plan && !plan.price?.amountInCents && !plan.firstIntervalAdjustment?.amountInCents,
}
