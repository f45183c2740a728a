import {Platform} from 'react-native'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {completeNotification, isMessaging, plainNotification} from './completeNotification'
import {expectPress} from './lastPress'
import {notificationLibrary} from './notificationLibrary'
import {deleteOldPushToken, isNobodyThere} from './pushesAtRest'
import type {PushNotificationPayload} from './PushNotificationPayload'

/** A notification shows no more of them, and too large a one is refused. */
const keptMessages = 25

/** One notification a chat: the new message joins those that are shown already. */
const joinShown = async (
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
  ].slice(-keptMessages)
  return {
    ...description,
    android: {...android, style: {...android?.style, messages}},
    data: {...data, id: shown.id},
    id: shown.id,
  }
}

/** The library's words may repeat the message's: only its code is told, or the field that it names. */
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
  const gathers =
    Platform.OS !== 'ios' && !!description.android?.groupId && isMessaging(description)
  // A push that can't be joined to the others is better shown alone than not at all.
  const shown = gathers ? await joinShown(description).catch(() => description) : description
  if (isNobodyThere()) {
    // Where a push arrives there is a connection.
    void deleteOldPushToken().catch(() => undefined)
    return
  }
  expectPress(shown.data?.id)
  await display(shown)
}

let lastShown = Promise.resolve()

/**
 * One after another: two that read the same list at once would lose a message. One that fails takes
 * none of the later ones along.
 */
export const ShowLocalNotification = (description: PushNotificationPayload) => {
  lastShown = lastShown.catch(() => undefined).then(() => show(description))
  return lastShown
}
