import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import type {PushNotificationPayload} from '@/model/notifications/push/PushNotificationPayload'

/**
 * Whether to show a push that arrives while the app is open. Messages that the user is already
 * reading need no notification.
 */
export const shouldShowPush = (
  {android, channelId, data, hideInForeground, ios}: PushNotificationPayload,
  reading: {isInDirectChats: boolean; threadId: string},
) => {
  if (hideInForeground) return false
  const threadId = android?.groupId || ios?.threadId
  const isGroupMessage = channelId === 'chatsNewCommunityMessage'
  if (isGroupMessage && threadId && threadId === reading.threadId) return false
  const isPrivate =
    channelId === 'chatsNewPrivateMessage' || ThreadTypeUtils.IsPrivate(data?.threadType)
  return !(isPrivate && reading.isInDirectChats)
}
