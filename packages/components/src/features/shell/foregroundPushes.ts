import {IsPrivateThreadType} from '../standIns/navigationInputs'
import type {NotificationDescription} from '../standIns/notificationDisplay'

type StateOfRoutes = {index?: number; routes: readonly {name: string; state?: StateOfRoutes}[]}

export const isInDirectChats = (state: StateOfRoutes | undefined): boolean => {
  const route = state?.routes[state.index ?? 0]
  return !!route && (route.name === 'DirectChatStack' || isInDirectChats(route.state))
}

/** The description travels as a record or as its JSON text. */
export const readPush = (description: unknown): NotificationDescription | undefined => {
  if (typeof description !== 'string') return description ? {...description} : undefined
  try {
    return readPush(JSON.parse(description) || undefined)
  } catch {
    return undefined
  }
}

/** What the person is reading anyway needs no notification. */
export const isWorthShowing = (
  {android, channelId, data, hideInForeground, ios}: NotificationDescription,
  reading: {isInDirectChats: boolean; threadId: string},
) => {
  if (hideInForeground) return false
  const threadId = android?.groupId || ios?.threadId
  const isGroupMessage = channelId === 'chatsNewCommunityMessage'
  if (isGroupMessage && threadId && threadId === reading.threadId) return false
  const isPrivate =
    channelId === 'chatsNewPrivateMessage' || IsPrivateThreadType(data?.threadType ?? '')
  return !(isPrivate && reading.isInDirectChats)
}
