import {Linking, Platform} from 'react-native'
import {Addresses} from '../../config/settings'
import {useZorviConfig} from '../../config/ZorviConfigContext'
import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import {useLoggingService} from '../analytics/LoggingContext'

/** The way to the app's page in the phone's store. */
export const useAppStore = () => {
  const {ANDROID_PACKAGE_NAME} = useZorviConfig()
  const logger = useLoggingService()
  const listing =
    Platform.OS === 'ios'
      ? `https://apps.apple.com/app/id${Addresses.appStoreId}`
      : `https://play.google.com/store/apps/details?id=${ANDROID_PACKAGE_NAME}`

  return {
    goToAppStore: () => {
      logger.logEvent(AnalyticsEvent.Nav_AppStore)
      void Linking.openURL(listing)
    },
  }
}
