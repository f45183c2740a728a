import {satisfies} from 'semver'
import type {InAppNotificationRecord} from '@/model/notifications/inAppNotificationRecord'
import {PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {DAY, HOUR} from '@/model/time/durations'

/** The reminders that the app makes by itself; each name is also that of its counter. */
export const InAppNotificationType = {
  NONE: 'InAppNotification_None',
  INCOMPLETE_PAYMENTS: 'InAppNotification_IncompletePayments',
  MEMBERSHIP_FREE_TRIAL_REMINDER: 'InAppNotification_FreeTrialReminder',
  MEMBERSHIP_PAST_DUE: 'InAppNotification_PastDue',
  NPS_SURVEY: 'InAppNotification_NpsSurvey',
  WHATS_NEW: 'InAppNotification_WhatsNew',
} as const
export type InAppNotificationType =
  (typeof InAppNotificationType)[keyof typeof InAppNotificationType]

/** Their presses count for one group. */
export const IsGroupBasedInAppNotification = (type: InAppNotificationType) =>
  type === InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER ||
  type === InAppNotificationType.MEMBERSHIP_PAST_DUE

type Surroundings = {
  appVersion: string
  canReview: boolean
  communityId: string
  now: number
  os: string
}

const isWithin = (version: string, range: string) => {
  try {
    return satisfies(version, range, {includePrerelease: true})
  } catch {
    return false
  }
}

const isEligible = (banner: InAppNotificationRecord, around: Surroundings) => {
  const {timestampExpiration, timestampLastInteraction, trigger = {}} = banner
  const {appVersion, communityId, inAppReview, os, rateLimitDays = 0} = trigger
  if (typeof timestampExpiration === 'number' && timestampExpiration < around.now) return false
  if (timestampLastInteraction) {
    const returnsAt = timestampLastInteraction + rateLimitDays * DAY
    if (!rateLimitDays || around.now < returnsAt) return false
  }
  return (
    (!appVersion || isWithin(around.appVersion, appVersion)) &&
    (!os || os === around.os) &&
    (!inAppReview || around.canReview) &&
    (!communityId || communityId === around.communityId)
  )
}

/** Of the banners that the back end sent, the most urgent one that may show here and now. */
export const chooseSentBanner = (
  banners: Readonly<Record<string, InAppNotificationRecord>>,
  around: Surroundings,
) =>
  Object.values(banners)
    .filter(banner => isEligible(banner, around))
    .toSorted((one, other) => (other.priority ?? 0) - (one.priority ?? 0))[0] ?? null

type ReminderReasons = {
  /** 0 when unknown */
  accountCreatedAt: number
  areImpressionsLoaded: boolean
  hasIncompletePayments: boolean
  isSurveyDue: boolean
  /** Of the group's own membership screen; undefined when it was never open. */
  membershipSeenAt?: number
  membershipStatus: string
  now: number
  /** When the newest release that is out came out. */
  releasedAt: number
  trialEnd: number
  whatsNewSeenAt: number
}

/** The app's own reminder: what costs money comes first. */
export const chooseReminder = (reasons: ReminderReasons): InAppNotificationType => {
  const {membershipSeenAt, membershipStatus, now, releasedAt} = reasons
  const wasSeenWithin = (time: number) =>
    membershipSeenAt !== undefined && now - membershipSeenAt < time
  if (reasons.hasIncompletePayments) return InAppNotificationType.INCOMPLETE_PAYMENTS
  if (membershipStatus === PaidMembershipStatus.PAST_DUE && !wasSeenWithin(2 * HOUR)) {
    return InAppNotificationType.MEMBERSHIP_PAST_DUE
  }
  const isTrialEnding =
    membershipStatus === PaidMembershipStatus.TRIALING && reasons.trialEnd - now < 31 * DAY
  if (isTrialEnding && !wasSeenWithin(8 * DAY)) {
    return InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER
  }
  if (!reasons.areImpressionsLoaded) return InAppNotificationType.NONE
  const isNews =
    reasons.accountCreatedAt < releasedAt &&
    reasons.whatsNewSeenAt < releasedAt &&
    now - releasedAt < 7 * DAY
  if (isNews) return InAppNotificationType.WHATS_NEW
  return reasons.isSurveyDue ? InAppNotificationType.NPS_SURVEY : InAppNotificationType.NONE
}
