import {Platform} from 'react-native'
import {NotificationDataKeys} from '@/config/settings'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {onBackgroundPush, type PushData} from '../pushMessaging'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {HandleNotification} from './HandleNotification'
import {notificationLibrary} from './notificationLibrary'
import {readPush} from './PushNotificationPayload'
import {ShowLocalNotification} from './ShowLocalNotification'

/** iOS displays pushes itself. */
const ShowLocalNotificationForMessage = async (data: PushData) => {
  const notification = Platform.OS === 'android' && readPush(data[NotificationDataKeys.description])
  if (notification) await ShowLocalNotification(notification)
}

const registerChannels = () => {
  notificationLibrary
    .registerNotificationChannels()
    .catch(error =>
      AppLoggingService.logError(error, 'registering the notification channels failed'),
    )
}

/**
 * Must run first at start-up: if the app isn't running, Android starts its script without any
 * screen to handle a push.
 */
export const startNotifications = (): void => {
  let {language} = TranslationEngine
  registerChannels()
  // Registering a channel again only updates its name and description in Android's settings.
  TranslationEngine.on('languageChanged', newLanguage => {
    if (newLanguage !== language) registerChannels()
    language = newLanguage
  })
  onBackgroundPush(ShowLocalNotificationForMessage)
  notificationLibrary.onBackgroundPress(notification =>
    HandleNotification(notification, {mode: 'background'}),
  )
}
