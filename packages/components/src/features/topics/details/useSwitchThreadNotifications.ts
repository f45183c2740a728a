import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  updateNotificationSettingsChatsNewMembersPerThread,
  updateNotificationSettingsChatsNewMessagesPerThread,
} from '@/model/notifications/notificationSettings'

const switches = {
  newMembers: {
    off: AnalyticsEvent.CHAT_NEW_MEMBER_NOTIFICATIONS_OFF,
    on: AnalyticsEvent.CHAT_NEW_MEMBER_NOTIFICATIONS_ON,
    update: updateNotificationSettingsChatsNewMembersPerThread,
  },
  newMessages: {
    off: AnalyticsEvent.CHAT_NOTIFICATIONS_OPT_OUT,
    on: AnalyticsEvent.CHAT_NOTIFICATIONS_OPT_IN,
    update: updateNotificationSettingsChatsNewMessagesPerThread,
  },
}

type Place = {communityId: string; threadId: string; threadType: string}

/** Says what the person wants to hear of one conversation; fails when that could not be stored. */
export const useSwitchThreadNotifications = (place: Place) => {
  const logger = useLoggingService()
  const userId = useSelector(selectActiveUserId)
  return async (name: keyof typeof switches, enabled: boolean) => {
    const {off, on, update} = switches[name]
    await update({...place, enabled, userId})
    logger.logEvent(enabled ? on : off, {threadType: place.threadType})
  }
}
