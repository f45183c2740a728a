type Person = {name?: string}
type Message = {person?: Person; text?: string; timestamp?: number}

/** A notification as the back end composed it; what isn't named here passes through to the display. */
export type PushNotificationPayload = {
  android?: {
    channelId?: string
    /** the chat, for notifications that gather its messages */
    groupId?: string
    style?: {messages?: Message[]; person?: Person; type?: number}
  }
  body?: string
  channelId?: string
  data?: {
    channelId?: string
    deepLink?: string
    /** the shown notification that a press takes away */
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

/** The description travels as a record or as its JSON text. */
export const readPush = (description: unknown): PushNotificationPayload | undefined => {
  if (typeof description !== 'string') return description ? {...description} : undefined
  try {
    return readPush(JSON.parse(description) || undefined)
  } catch {
    return undefined
  }
}
