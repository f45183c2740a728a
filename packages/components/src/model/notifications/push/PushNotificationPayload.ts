type Person = {name?: string}
type Message = {person?: Person; text?: string; timestamp?: number}

/**
 * A notification as composed by the back end. Fields not listed here are passed to the notification
 * library unchanged.
 */
export type PushNotificationPayload = {
  android?: {
    channelId?: string
    /** the chat, for notifications that combine its messages */
    groupId?: string
    style?: {messages?: Message[]; person?: Person; text?: string; type?: number}
  }
  body?: string
  channelId?: string
  data?: {
    channelId?: string
    deepLink?: string
    /** the notification to remove when it is pressed */
    id?: string
    notificationType?: string
    threadType?: string
  }
  hideInForeground?: boolean
  id?: string
  ios?: {threadId?: string}
  title?: string
}

export type ShownNotification = {id?: string; notification: PushNotificationPayload}

/** Pushes contain the notification as an object or as JSON. */
export const readPush = (description: unknown): PushNotificationPayload | undefined => {
  if (typeof description !== 'string') return description ? {...description} : undefined
  try {
    return readPush(JSON.parse(description) || undefined)
  } catch {
    return undefined
  }
}
