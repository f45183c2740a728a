import {satisfies} from 'semver'
import type {InAppNotificationRecord} from '@/model/notifications/inAppNotificationRecord'
import {PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {DAY, HOUR} from '@/model/time/durations'

/** Banners that the app generates itself. The values are also the names of their interaction counters. */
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

/** These banners count interactions per group. */
export const IsGroupBasedInAppNotification = (type: InAppNotificationType) =>
  type === InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER ||
  type === InAppNotificationType.MEMBERSHIP_PAST_DUE

type BannerEnvironment = {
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

const isEligible = (banner: InAppNotificationRecord, environment: BannerEnvironment) => {
  const {timestampExpiration, timestampLastInteraction, trigger = {}} = banner
  const {appVersion, communityId, inAppReview, os, rateLimitDays = 0} = trigger
  if (typeof timestampExpiration === 'number' && timestampExpiration < environment.now) return false
  if (timestampLastInteraction) {
    const returnsAt = timestampLastInteraction + rateLimitDays * DAY
    if (!rateLimitDays || environment.now < returnsAt) return false
  }
  return (
    (!appVersion || isWithin(environment.appVersion, appVersion)) &&
    (!os || os === environment.os) &&
    (!inAppReview || environment.canReview) &&
    (!communityId || communityId === environment.communityId)
  )
}

/** The most urgent banner from the back end whose conditions are met. */
export const chooseSentBanner = (
  banners: Readonly<Record<string, InAppNotificationRecord>>,
  environment: BannerEnvironment,
) =>
  Object.values(banners)
    .filter(banner => isEligible(banner, environment))
    .toSorted((a, b) => (b.priority ?? 0) - (a.priority ?? 0))[0] ?? null

type ReminderInput = {
  /** 0 if unknown. */
  accountCreatedAt: number
  areImpressionsLoaded: boolean
  hasIncompletePayments: boolean
  isSurveyDue: boolean
  /** When the user last visited the group's membership screen; undefined for never. */
  membershipSeenAt?: number
  membershipStatus: string
  now: number
  /** The date of the newest "what's new" article. */
  releasedAt: number
  trialEnd: number
  whatsNewSeenAt: number
}

/** Chooses a banner that the app generates itself. Payment issues come first. */
export const chooseReminder = (input: ReminderInput): InAppNotificationType => {
  const {membershipSeenAt, membershipStatus, now, releasedAt} = input
  const wasSeenWithin = (time: number) =>
    membershipSeenAt !== undefined && now - membershipSeenAt < time
  if (input.hasIncompletePayments) return InAppNotificationType.INCOMPLETE_PAYMENTS
  if (membershipStatus === PaidMembershipStatus.PAST_DUE && !wasSeenWithin(2 * HOUR)) {
    return InAppNotificationType.MEMBERSHIP_PAST_DUE
  }
  const isTrialEnding =
    membershipStatus === PaidMembershipStatus.TRIALING && input.trialEnd - now < 31 * DAY
  if (isTrialEnding && !wasSeenWithin(8 * DAY)) {
    return InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER
  }
  if (!input.areImpressionsLoaded) return InAppNotificationType.NONE
  const hasUnseenRelease =
    input.accountCreatedAt < releasedAt &&
    input.whatsNewSeenAt < releasedAt &&
    now - releasedAt < 7 * DAY
  if (hasUnseenRelease) return InAppNotificationType.WHATS_NEW
  return input.isSurveyDue ? InAppNotificationType.NPS_SURVEY : InAppNotificationType.NONE
}
