import {Platform} from 'react-native'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {completeNotification, isMessaging, plainNotification} from './completeNotification'
import {allowPressAgain} from './lastPress'
import {notificationLibrary} from './notificationLibrary'
import {deleteOldPushToken, isSignedOut} from './signOutState'
import type {PushNotificationPayload} from './PushNotificationPayload'

/** Android shows at most 25 messages per notification, and rejects very large notifications. */
const maxMessages = 25

/** Adds the new message to the chat's open notification, if there is one. */
const mergeWithShown = async (
  description: PushNotificationPayload,
): Promise<PushNotificationPayload> => {
  const {android, data} = description
  const shown = (await notificationLibrary.list()).find(
    ({notification}) =>
      notification.android?.groupId === android?.groupId && isMessaging(notification),
  )
  if (!shown?.id) return description
  const messages = [
    ...(shown.notification.android?.style?.messages ?? []),
    ...(android?.style?.messages ?? []),
  ].slice(-maxMessages)
  return {
    ...description,
    android: {...android, style: {...android?.style, messages}},
    data: {...data, id: shown.id},
    id: shown.id,
  }
}

/**
 * The library's error message may quote the user's message, so only its code or the name of the
 * invalid field is logged.
 */
const reasonOf = ({code, message}: {code?: string; message?: string}) =>
  code ?? /'([\w.]+)'/.exec(message ?? '')?.[1] ?? 'unknown'

const display = async (notification: PushNotificationPayload) => {
  const {android, data, id} = notification
  for (const attempt of [notification, plainNotification(notification)]) {
    try {
      return await notificationLibrary.display(attempt)
    } catch (error) {
      AppLoggingService.logError(new Error('A notification was refused'), 'showing a push failed', {
        channelId: android?.channelId,
        id,
        notificationType: data?.notificationType,
        reason: reasonOf(Object(error)),
      })
    }
  }
}

const show = async (push: PushNotificationPayload) => {
  const description = completeNotification(push)
  const canMerge =
    Platform.OS !== 'ios' && !!description.android?.groupId && isMessaging(description)
  // If merging fails, the message is shown in a notification of its own.
  const shown = canMerge ? await mergeWithShown(description).catch(() => description) : description
  if (isSignedOut()) {
    // A push arrived, so the device is online.
    void deleteOldPushToken().catch(() => undefined)
    return
  }
  allowPressAgain(shown.data?.id)
  await display(shown)
}

let lastShown = Promise.resolve()

/**
 * Shows notifications one after another: merging two messages at the same time would lose one. A
 * failure doesn't affect later notifications.
 */
export const ShowLocalNotification = (description: PushNotificationPayload) => {
  lastShown = lastShown.catch(() => undefined).then(() => show(description))
  return lastShown
}
