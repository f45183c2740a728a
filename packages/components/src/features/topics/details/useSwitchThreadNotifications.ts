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

type ThreadInfo = {communityId: string; threadId: string; threadType: string}

/**
 * Returns a function that turns a type of notification about one conversation on or off. Rejects if the
 * change wasn't stored.
 */
export const useSwitchThreadNotifications = (threadInfo: ThreadInfo) => {
  const logger = useLoggingService()
  const userId = useSelector(selectActiveUserId)
  return async (name: keyof typeof switches, enabled: boolean) => {
    const {off, on, update} = switches[name]
    await update({...threadInfo, enabled, userId})
    logger.logEvent(enabled ? on : off, {threadType: threadInfo.threadType})
  }
}
