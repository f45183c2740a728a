import {Linking, Platform} from 'react-native'
import {Addresses} from '@/config/settings'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {restartApp} from '@/model/device/restartApp'
import {playStorePage} from '@/model/navigation/links/playStorePage'

/** Opens the app's page in the device's app store, to update the app. In browsers, a reload updates it. */
export const useAppStore = () => {
  const {ANDROID_PACKAGE_NAME} = useZorviConfig()
  const logger = useLoggingService()
  const playStoreUrl = playStorePage(ANDROID_PACKAGE_NAME)
  const storeUrl = Platform.select({
    android: `market://details?id=${ANDROID_PACKAGE_NAME}`,
    default: playStoreUrl,
    ios: `itms-apps://apps.apple.com/app/id${Addresses.appStoreId}`,
  })

  return {
    goToAppStore: () => {
      if (Platform.OS === 'web') {
        restartApp()
        return
      }
      logger.logEvent(AnalyticsEvent.Nav_AppStore)
      // Some devices have no app store.
      Linking.openURL(storeUrl).catch(() => Linking.openURL(playStoreUrl))
    },
  }
}
