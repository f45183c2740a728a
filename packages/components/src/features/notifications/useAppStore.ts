import {Linking, Platform} from 'react-native'
import {Addresses} from '@/config/settings'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {playStorePage} from '@/model/navigation/links/playStorePage'

/** The way to the app's page in the phone's store. */
export const useAppStore = () => {
  const {ANDROID_PACKAGE_NAME} = useZorviConfig()
  const logger = useLoggingService()
  const page = playStorePage(ANDROID_PACKAGE_NAME)
  const listing = Platform.select({
    android: `market://details?id=${ANDROID_PACKAGE_NAME}`,
    default: page,
    ios: `itms-apps://apps.apple.com/app/id${Addresses.appStoreId}`,
  })

  return {
    goToAppStore: () => {
      logger.logEvent(AnalyticsEvent.Nav_AppStore)
      // Some phones have no store.
      Linking.openURL(listing).catch(() => Linking.openURL(page))
    },
  }
}
