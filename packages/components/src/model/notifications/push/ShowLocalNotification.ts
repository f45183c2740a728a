import {Platform} from 'react-native'
import {expectPress} from './lastPress'
import {notificationLibrary} from './notificationLibrary'
import type {PushNotificationPayload} from './PushNotificationPayload'

/** The phone library's number of the style that lists a chat's messages. */
const messagingStyle = 3
/** A notification shows no more of them, and too large a one is refused. */
const keptMessages = 25

const isMessaging = ({android}: PushNotificationPayload) => android?.style?.type === messagingStyle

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

const show = async (description: PushNotificationPayload) => {
  const gathers =
    Platform.OS !== 'ios' && !!description.android?.groupId && isMessaging(description)
  // A push that can't be joined to the others is better shown alone than not at all.
  const shown = gathers ? await joinShown(description).catch(() => description) : description
  expectPress(shown.data?.id)
  await notificationLibrary.display(shown).catch(() => undefined)
}

let lastShown = Promise.resolve()

/** One after another: two that read the same list at once would lose a message. */
export const ShowLocalNotification = (description: PushNotificationPayload) => {
  lastShown = lastShown.then(() => show(description))
  return lastShown
}
