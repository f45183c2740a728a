import {useContext} from 'react'
import {useActiveUserPaidMembershipStatus} from '@/features/payments/paywall/useActiveUserPaidMembershipStatus'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {requestAppReview} from '@/model/device/appReview'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {
  type InAppNotificationRecord,
  Notification_InApp_Action,
} from '@/model/notifications/inAppNotificationRecord'
import {useAppStore} from '../useAppStore'
import {InAppNotificationType} from './chooseBanner'
import type {Banner} from './useBanner'

/** Runs the action of a pressed banner. */
export const useBannerAction = () => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const openLink = useOpenRecordLink()
  const {goToAppStore} = useAppStore()
  const {communityProfile} = useContext(CommunityContext)
  const {onStartMembership} = useActiveUserPaidMembershipStatus({communityProfile})
  const openPaywall = () => onStartMembership('inAppNotification')
  const askForReview = async () => {
    const isLaunched = await requestAppReview()
    if (isLaunched) logger.logEvent(AnalyticsEvent.InAppReview_Launched, {context: 'Banner'})
  }
  const runSentAction = ({action, deepLink = '', url = ''}: InAppNotificationRecord) => {
    switch (action) {
      case Notification_InApp_Action.AppReview:
        return void askForReview()
      case Notification_InApp_Action.AppStore:
        return goToAppStore()
      case Notification_InApp_Action.DeepLink:
        return void openLink(deepLink, {above: true})
      case Notification_InApp_Action.MembershipSheet:
        return openPaywall()
      case Notification_InApp_Action.Url:
        return void openLink(url)
      default:
        return undefined
    }
  }
  return ({sent, type}: Banner) => {
    if (sent) runSentAction(sent)
    switch (type) {
      case InAppNotificationType.INCOMPLETE_PAYMENTS:
      case InAppNotificationType.MEMBERSHIP_PAST_DUE:
        return navigation.goToMyPayments()
      case InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER:
        return openPaywall()
      default:
        return undefined
    }
  }
}
