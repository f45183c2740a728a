import {ThreadTypeUtils} from '../../model/chat/threadTypes'
import type {PushNotificationPayload} from '../../model/notifications/push/PushNotificationPayload'

type StateOfRoutes = {index?: number; routes: readonly {name: string; state?: StateOfRoutes}[]}

export const isInDirectChats = (state: StateOfRoutes | undefined): boolean => {
  const route = state?.routes[state.index ?? 0]
  return !!route && (route.name === 'DirectChatStack' || isInDirectChats(route.state))
}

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
