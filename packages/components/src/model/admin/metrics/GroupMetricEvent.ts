/** Event types that group metrics count. */
export const GroupMetricEventType = {
  EVENT_PAYMENT: 'eventPayment',
  FREE_TRIAL_ENDED: 'freeTrialEnded',
  FREE_TRIAL_STARTED: 'freeTrialStarted',
  NONE: '',
  PAID_MEMBERSHIP_CANCELED_BY_USER: 'paidMembershipCanceledByUser',
  PAID_MEMBERSHIP_ENDED: 'paidMembershipEnded',
  PAID_MEMBERSHIP_NOW_CURRENT: 'paidMembershipNowCurrent',
  PAID_MEMBERSHIP_PAST_DUE: 'paidMembershipPastDue',
  PAID_MEMBERSHIP_PAUSED: 'paidMembershipPaused',
  PAID_MEMBERSHIP_RESTARTED: 'paidMembershipRestarted',
  PAID_MEMBERSHIP_STARTED: 'paidMembershipStarted',
  PAID_MEMBERSHIP_UNCANCELED_BY_USER: 'paidMembershipUncanceledByUser',
} as const
export type GroupMetricEventType = (typeof GroupMetricEventType)[keyof typeof GroupMetricEventType]

/** A change of a member's payments. The back end writes it together with the change. */
export type GroupMetricEvent = {
  id?: string
  timestamp?: number
  type?: GroupMetricEventType
  userId?: string
}
