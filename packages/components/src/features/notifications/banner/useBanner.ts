import {createSelector} from '@reduxjs/toolkit'
import {useState} from 'react'
import {Platform} from 'react-native'
import {useSelector} from 'react-redux'
import {useIsNpsSurveyDue} from '@/features/content/survey/npsSurvey'
import {WHATS_NEW_ARTICLES} from '@/features/content/whatsNew/whatsNewArticles'
import {
  ActiveCommunityImpressionsSelector,
  selectUserImpressionMetrics,
  selectUserImpressionMetricsLoaded,
} from '@/model/analytics/userEventsSelectors'
import {selectActiveUserCreationTimestamp} from '@/model/auth/settings/userSettingsSelectors'
import {Device} from '@/model/device/device'
import {useIsAppReviewAvailable} from '@/model/device/useIsAppReviewAvailable'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {
  type InAppNotificationRecord,
  Notification_InApp_Type,
} from '@/model/notifications/inAppNotificationRecord'
import {selectInAppNotifications} from '@/model/notifications/notificationSelectors'
import {type PaymentsRootState, selectUserMembershipStatus} from '@/model/payments/stripeSelectors'
import {selectInAppBadges} from '@/model/store/uiSelectors'
import {
  chooseReminder,
  chooseSentBanner,
  InAppNotificationType,
  IsGroupBasedInAppNotification,
} from './chooseBanner'

export type Banner = {isAboutMembership: boolean} & (
  | {sent: InAppNotificationRecord; type: typeof InAppNotificationType.NONE}
  | {sent: null; type: InAppNotificationType}
)

/** In the active group, even if another group's page is open in one of its tabs. */
const selectMembership = (state: PaymentsRootState) =>
  selectUserMembershipStatus(state, selectActiveCommunityId(state))

/**
 * Reads the clock only when the banner's inputs change, so that a banner doesn't appear or expire
 * on screen.
 */
const selectChangedAt = createSelector(
  [
    selectInAppNotifications,
    selectActiveCommunityId,
    selectMembership,
    ActiveCommunityImpressionsSelector,
    selectUserImpressionMetrics,
  ],
  () => Date.now(),
)

/** The banner to show, based on the time when the component mounted or the inputs last changed. */
export const useBanner = (): Banner => {
  const [mountedAt] = useState(() => Date.now())
  const now = Math.max(mountedAt, useSelector(selectChangedAt))
  const accountCreatedAt = useSelector(selectActiveUserCreationTimestamp)
  const areImpressionsLoaded = useSelector(selectUserImpressionMetricsLoaded)
  const canReview = useIsAppReviewAvailable()
  const communityId = useSelector(selectActiveCommunityId)
  const groupImpressions = useSelector(ActiveCommunityImpressionsSelector)
  const hasIncompletePayments = Boolean(useSelector(selectInAppBadges).incompletePayments)
  const isSurveyDue = useIsNpsSurveyDue()
  const membership = useSelector(selectMembership)
  const sentBanners = useSelector(selectInAppNotifications)
  const userImpressions = useSelector(selectUserImpressionMetrics)

  const sent = chooseSentBanner(sentBanners, {
    appVersion: Device.appVersion,
    canReview,
    communityId,
    now,
    os: Platform.OS,
  })
  const newestArticle = WHATS_NEW_ARTICLES.find(({date}) => date.getTime() <= now)
  const type = chooseReminder({
    accountCreatedAt,
    areImpressionsLoaded,
    hasIncompletePayments,
    isSurveyDue,
    membershipSeenAt: groupImpressions.MyPaidMembershipScreen?.lastTimestamp,
    membershipStatus: membership?.status ?? '',
    now,
    releasedAt: newestArticle?.date.getTime() ?? 0,
    trialEnd: membership?.currentPeriodEndTimestamp ?? 0,
    whatsNewSeenAt: userImpressions.WhatsNewModal?.lastTimestamp ?? 0,
  })
  const isAboutMembership =
    sent?.type === Notification_InApp_Type.Membership || IsGroupBasedInAppNotification(type)
  return sent
    ? {isAboutMembership, sent, type: InAppNotificationType.NONE}
    : {isAboutMembership, sent: null, type}
}
