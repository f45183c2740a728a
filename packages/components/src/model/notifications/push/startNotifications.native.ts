import {Platform} from 'react-native'
import {NotificationDataKeys} from '@/config/settings'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {onBackgroundPush, type PushData} from '../pushMessaging'
import {HandleNotification} from './HandleNotification'
import {notificationLibrary} from './notificationLibrary'
import {readPush} from './PushNotificationPayload'
import {ShowLocalNotification} from './ShowLocalNotification'

/** iOS shows them by itself. */
const ShowLocalNotificationForMessage = async (data: PushData) => {
  const notification = Platform.OS === 'android' && readPush(data[NotificationDataKeys.description])
  if (notification) await ShowLocalNotification(notification)
}

/**
 * Before all else: a push to a phone on which the app isn't running starts the script for it alone,
 * without a screen.
 */
export const startNotifications = (): void => {
  notificationLibrary
    .registerNotificationChannels()
    .catch(error => AppLoggingService.logError(error, 'the notification channels were refused'))
  onBackgroundPush(ShowLocalNotificationForMessage)
  notificationLibrary.onBackgroundPress(notification =>
    HandleNotification(notification, {mode: 'background'}),
  )
}
