import {GeneralNotificationChannel, notificationChannelIds} from '../notificationChannels'
import type {PushNotificationPayload} from './PushNotificationPayload'

/** react-native-notify-kit's `AndroidStyle`. */
const bigTextStyle = 1
const messagingStyle = 3

export const isMessaging = ({android}: PushNotificationPayload) =>
  android?.style?.type === messagingStyle && Array.isArray(android.style.messages)

const withoutNulls = (description: PushNotificationPayload): PushNotificationPayload =>
  JSON.parse(JSON.stringify(description), (_, value) => value ?? undefined)

/**
 * Adds the fields that react-native-notify-kit requires, and replaces unknown channels: Android
 * silently drops their notifications.
 */
export const completeNotification = (
  description: PushNotificationPayload,
): PushNotificationPayload => {
  const notification = withoutNulls(description)
  const {android, body, channelId, data, title} = notification
  const requestedId = android?.channelId ?? channelId ?? data?.channelId
  const filled = {
    // Android cuts off long texts without a style.
    ...(body && {style: {text: body, type: bigTextStyle}}),
    ...android,
    channelId:
      requestedId && notificationChannelIds.includes(requestedId)
        ? requestedId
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

/** A minimal version for when the library rejects the notification: only its texts and link. */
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
