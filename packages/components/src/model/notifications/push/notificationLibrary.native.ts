import {Platform} from 'react-native'
import notifications, {
  AndroidImportance,
  EventType,
  type Notification,
} from 'react-native-notify-kit'
import {describeChannelGroups, describeChannels} from '../notificationChannels'
import {asHtml, fromHtml} from './notificationHtml'
import type {PushNotificationPayload, ShownNotification} from './PushNotificationPayload'

type PressListener = (notification: PushNotificationPayload) => void

/** On Android, react-native-notify-kit parses texts as HTML. */
const readsHtml = Platform.OS === 'android'

/** Shows, lists and removes notifications, and reports presses. */
export const notificationLibrary = {
  cancel: (ids: string[]): Promise<void> => notifications.cancelDisplayedNotifications(ids),
  display: async (notification: PushNotificationPayload): Promise<void> => {
    const {android, ios} = notification
    const complete = {
      ...notification,
      android: {smallIcon: 'notification_icon', ...android},
      ios: {sound: 'default', ...ios},
    }
    const shown = readsHtml ? asHtml(complete) : complete
    // The back end composes notifications in this library's format.
    await notifications.displayNotification(shown as Notification)
  },
  list: async (): Promise<ShownNotification[]> => {
    const shown: ShownNotification[] = await notifications.getDisplayedNotifications()
    if (!readsHtml) return shown
    return shown.map(({id, notification}) => ({id, notification: fromHtml(notification)}))
  },
  onBackgroundPress: (handle: (notification: PushNotificationPayload) => Promise<void>): void =>
    notifications.onBackgroundEvent(async ({detail, type}) => {
      if (type === EventType.PRESS && detail.notification) await handle(detail.notification)
    }),
  onPress: (listener: PressListener): (() => void) =>
    notifications.onForegroundEvent(({detail, type}) => {
      if (type === EventType.PRESS && detail.notification) listener(detail.notification)
    }),
  readLaunchPress: async (): Promise<PushNotificationPayload | undefined> =>
    (await notifications.getInitialNotification())?.notification,
  registerNotificationChannels: async (): Promise<void> => {
    await notifications.createChannelGroups(describeChannelGroups())
    await notifications.createChannels(
      describeChannels().map(channel => ({
        ...channel,
        importance: AndroidImportance.HIGH,
        // Without this, the library creates silent channels. Apps can't change a channel's sound later.
        sound: 'default',
      })),
    )
  },
  /** 0 removes the badge. */
  setBadge: (count: number): Promise<void> => notifications.setBadgeCount(count),
}
