import {Platform} from 'react-native'
import {NotificationDataKeys} from '../../../config/settings'
import {onBackgroundPush} from '../pushMessaging'
import {HandleNotification} from './HandleNotification'
import {notificationLibrary} from './notificationLibrary'
import {readPush} from './PushNotificationPayload'
import {ShowLocalNotification} from './ShowLocalNotification'

/**
 * Before all else: a push to a phone on which the app isn't running starts the script for it alone,
 * without a screen.
 */
export const startNotifications = (): void => {
  notificationLibrary.registerChannels().catch(() => undefined)
  onBackgroundPush(async data => {
    // iOS shows them by itself.
    const notification =
      Platform.OS === 'android' && readPush(data[NotificationDataKeys.description])
    if (notification) await ShowLocalNotification(notification)
  })
  notificationLibrary.onBackgroundPress(notification =>
    HandleNotification(notification, {mode: 'background'}),
  )
}
