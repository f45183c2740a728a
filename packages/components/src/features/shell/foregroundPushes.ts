import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import type {PushNotificationPayload} from '@/model/notifications/push/PushNotificationPayload'

/** What the person is reading anyway needs no notification. */
export const isWorthShowing = (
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
