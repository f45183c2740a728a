/** Where a member stands with a group's paid membership, as the back end resolves it. */
export const PaidMembershipStatus = {
  ACTIVE: 'active',
  /** cancelled, and the paid time is over */
  CANCELED_UNPAID: 'canceled_unpaid',
  /** cancelled, and paid until the end of the period */
  CANCELED_USER: 'canceled_user',
  NONE: 'none',
  /** A payment failed, and the membership still counts. */
  PAST_DUE: 'past_due',
  PAST_DUE_UNPAID: 'past_due_unpaid',
  PAUSED: 'paused',
  TRIAL_EXPIRED: 'trial_expired',
  TRIALING: 'trialing',
  /** not loaded yet */
  UNKNOWN: 'unknown',
} as const
export type PaidMembershipStatus = (typeof PaidMembershipStatus)[keyof typeof PaidMembershipStatus]

/** Whoever stands so finds a group closed that asks for dues. */
export const closedOut: readonly (string | undefined)[] = [
  PaidMembershipStatus.CANCELED_UNPAID,
  PaidMembershipStatus.PAST_DUE_UNPAID,
  PaidMembershipStatus.TRIAL_EXPIRED,
]

/** Who set the price of a subscription. */
export const PriceAssignmentSource = {
  Admin: 'admin',
  Default: 'default',
  Invite: 'invite',
  User: 'user',
} as const
export type PriceAssignmentSource =
  (typeof PriceAssignmentSource)[keyof typeof PriceAssignmentSource]

/** Plans that every group has without making them. */
export const ReservedPlanId = {EXEMPT: 'exempt', FREE: 'free'} as const

export const longestPlanDescription = 150
/** Of what a leader writes to those who could support the group. */
export const longestLeaderMessage = 420

export type MembershipPlanRecord = {
  active?: boolean
  badgeId?: string
  description?: string
  /** A fee that the first payment brings along. */
  firstIntervalAdjustment?: {amountInCents?: number}
  id?: string
  name?: string
  order?: number
  price?: {
    amountInCents?: number
    /** Absent means "usd". */
    currency?: string
    id?: string
    interval?: 'month' | 'year'
    /** Absent means 1. */
    intervalCount?: number
  }
  primary?: boolean
  requiresApproval?: boolean
  /** The roles that the plan brings. */
  roleIds?: Record<string, boolean>
  userVisible?: boolean
}

/** What the back end gets of a plan, whether it is new or not. */
export type MembershipPlanUpdates = {
  amountInCents: number
  currency: string
  description: string
  initiationFeeInCents: number
  interval: 'month' | 'year'
  intervalCount: number
  label: string
  requiresApproval: boolean
  roleIds: string[]
  userVisible: boolean
}

/** A member's subscription to a plan of a group. */
export type SubscriptionRecord = {
  cancelAtPeriodEnd?: boolean
  /** the end of the trial, while it runs */
  currentPeriodEndTimestamp?: number
  currentPeriodStartTimestamp?: number
  id?: string
  /** by plan, the initiation fee that was settled for the first payment */
  initiationFees?: Record<string, number>
  /** the plan from the next period on */
  nextPeriodPriceId?: string
  paused?: boolean
  /** the id of the plan, or of its price */
  priceId?: string
  productId?: string
  /** Absent means "user". */
  source?: PriceAssignmentSource
  /** the payment provider's own word, see `StripeSubscriptionHelper` */
  status?: string
}

/** By user id, the plan that an admin put each member on. */
export type MembershipPlanAssignmentMap = Record<string, string>

export type MembershipStatusRecord = {
  currentPeriodEndTimestamp?: number
  /** while a payment is due, the day it was missed */
  currentPeriodStartTimestamp?: number
  priceId?: string
  status?: PaidMembershipStatus
  timestampLastUpdate?: number
}

export type StripeGroupSettingsStatus = 'draft' | 'error' | 'launched' | 'launching'

export type PaidMembershipSettingsRecord = {
  /** launched */
  active?: boolean
  freeTrialNumDays?: number
  leaderMessage?: {authorId?: string; body?: string}
  /** all of them, inactive and hidden ones included */
  membershipPlans?: Record<string, MembershipPlanRecord>
  membershipType?: string
  status?: StripeGroupSettingsStatus
}

export type MembershipType = 'required' | 'supporting'

/** What "stripe-updatePaidMembershipSettings" changes. */
export type PaidMembershipSettingsUpdates = {
  /** True launches the membership, or changes one that runs; false keeps a draft. */
  active: boolean
  /** Left out as long as the group's roles are not known. */
  exemptRoleIds?: readonly string[]
  freeTrialNumDays: number
  leaderMessage: {authorId?: string; body?: string}
  membershipType: MembershipType
}
