/** The status of a member's paid membership, as determined by the back end. */
export const PaidMembershipStatus = {
  ACTIVE: 'active',
  /** cancelled, and the paid time is over */
  CANCELED_UNPAID: 'canceled_unpaid',
  /** cancelled, and paid until the end of the period */
  CANCELED_USER: 'canceled_user',
  NONE: 'none',
  /** A payment failed, but the membership is still valid. */
  PAST_DUE: 'past_due',
  PAST_DUE_UNPAID: 'past_due_unpaid',
  PAUSED: 'paused',
  TRIAL_EXPIRED: 'trial_expired',
  TRIALING: 'trialing',
  /** not loaded yet */
  UNKNOWN: 'unknown',
} as const
export type PaidMembershipStatus = (typeof PaidMembershipStatus)[keyof typeof PaidMembershipStatus]

/** Members with these statuses can't open a group that requires membership. */
export const lapsedStatuses: readonly (string | undefined)[] = [
  PaidMembershipStatus.CANCELED_UNPAID,
  PaidMembershipStatus.PAST_DUE_UNPAID,
  PaidMembershipStatus.TRIAL_EXPIRED,
]

/** Who assigned the plan of a subscription. */
export const PriceAssignmentSource = {
  Admin: 'admin',
  Default: 'default',
  Invite: 'invite',
  User: 'user',
} as const
export type PriceAssignmentSource =
  (typeof PriceAssignmentSource)[keyof typeof PriceAssignmentSource]

/** Plans that every group has by default. */
export const ReservedPlanId = {EXEMPT: 'exempt', FREE: 'free'} as const

export const longestPlanDescription = 150
/** Limits the leader's message to potential supporters. */
export const longestLeaderMessage = 420

export type MembershipPlanRecord = {
  active?: boolean
  badgeId?: string
  description?: string
  /** A fee added to the first payment. */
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
  /** Roles that subscribers get. */
  roleIds?: Record<string, boolean>
  userVisible?: boolean
}

/** The data to create or update a plan. */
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
  /** the agreed initiation fee for the first payment, by plan id */
  initiationFees?: Record<string, number>
  /** the plan that applies from the next period on */
  nextPeriodPriceId?: string
  paused?: boolean
  /** the id of the plan, or of its price */
  priceId?: string
  productId?: string
  /** Absent means "user". */
  source?: PriceAssignmentSource
  /** the payment provider's status, see `StripeSubscriptionHelper` */
  status?: string
}

/** The plan that an admin assigned to each member, by user id. */
export type MembershipPlanAssignmentMap = Record<string, string>

export type MembershipStatusRecord = {
  currentPeriodEndTimestamp?: number
  /** while a payment is overdue, when it failed */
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
  /** includes inactive and hidden plans */
  membershipPlans?: Record<string, MembershipPlanRecord>
  membershipType?: string
  status?: StripeGroupSettingsStatus
}

export type MembershipType = 'required' | 'supporting'

/** The payload of "stripe-updatePaidMembershipSettings". */
export type PaidMembershipSettingsUpdates = {
  /** True launches the membership, or updates a launched one; false saves a draft. */
  active: boolean
  /** Omitted until the group's roles are loaded. */
  exemptRoleIds?: readonly string[]
  freeTrialNumDays: number
  leaderMessage: {authorId?: string; body?: string}
  membershipType: MembershipType
}
