import {BuildSettings} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {openAppLink} from '@/model/navigation/links/appLinks'
import {readRecordLink} from '@/model/navigation/links/recordLinks'
import {isRepeatedPress} from './lastPress'
import {notificationLibrary} from './notificationLibrary'
import type {PushNotificationPayload} from './PushNotificationPayload'

type PressMode = 'background' | 'foreground' | 'initial'

/** Opens the link of a pressed notification and removes the notification. */
export const HandleNotification = async (
  notification: PushNotificationPayload | undefined,
  properties: {mode: PressMode},
) => {
  if (!notification) return
  const {
    channelId = '',
    deepLink = '',
    id = '',
    notificationType = 'Unknown',
  } = notification.data ?? {}
  if (isRepeatedPress(id)) return
  AppLoggingService.logEvent(AnalyticsEvent.NOTIFICATION_OPENED, {
    channelId,
    deepLink,
    notificationType,
    ...properties,
  })
  const config = GetZorviConfig(BuildSettings.BUILD_VARIANT)
  const target = readRecordLink(deepLink, config)
  if (target && 'path' in target) {
    openAppLink(`${config.DEEP_LINK_SCHEME || 'zorvi'}://${target.path}`, {
      above: true,
      waitForListener: true,
    })
  }
  if (!id) return
  try {
    await notificationLibrary.cancel([id])
  } catch (error) {
    AppLoggingService.logError(error, 'error canceling notification')
  }
}
