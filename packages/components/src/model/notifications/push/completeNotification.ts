import {GeneralNotificationChannel, notificationChannelIds} from '../notificationChannels'
import type {PushNotificationPayload} from './PushNotificationPayload'

/** The phone library's number of the style that lists a chat's messages. */
const messagingStyle = 3

export const isMessaging = ({android}: PushNotificationPayload) =>
  android?.style?.type === messagingStyle && Array.isArray(android.style.messages)

const withoutNulls = (description: PushNotificationPayload): PushNotificationPayload =>
  JSON.parse(JSON.stringify(description), (_, value) => value ?? undefined)

/**
 * Adds what the phone's library refuses a notification without. Android takes one for a channel that
 * it doesn't know, and shows nothing.
 */
export const completeNotification = (
  description: PushNotificationPayload,
): PushNotificationPayload => {
  const notification = withoutNulls(description)
  const {android, channelId, data, title} = notification
  const asked = android?.channelId ?? channelId ?? data?.channelId
  const filled = {
    ...android,
    channelId:
      asked && notificationChannelIds.includes(asked)
        ? asked
        : GeneralNotificationChannel.MISCELLANEOUS_IMPORTANT,
  }
  if (!isMessaging(notification)) return {...notification, android: filled}
  const {messages = [], person, ...style} = android?.style ?? {}
  const name = person?.name || messages.at(-1)?.person?.name || title || 'Zorvi'
  const complete = messages.map(message => ({text: '', timestamp: Date.now(), ...message}))
  return {
    ...notification,
    android: {...filled, style: {...style, messages: complete, person: {...person, name}}},
  }
}

/** What is left when the library refuses more: its words, and where a press leads. */
export const plainNotification = ({
  android,
  body,
  data,
  id,
  title,
}: PushNotificationPayload): PushNotificationPayload => {
  const texts = Object.entries({...data}).filter(([, value]) => typeof value === 'string')
  return {
    android: {channelId: android?.channelId},
    body: String(body ?? ''),
    data: Object.fromEntries(texts),
    ...(id && {id: String(id)}),
    title: String(title ?? ''),
  }
}
