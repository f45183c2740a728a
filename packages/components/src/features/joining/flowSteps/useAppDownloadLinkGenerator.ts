import {useQuery} from '@tanstack/react-query'
import {useState} from 'react'
import {BuildVariant, BuildVariantToString} from '@/config/buildVariants'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useDynamicLinksService} from '@/model/data/shortLinks/DynamicLinksService'
import {copyText} from '@/model/device/copyText'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

type AppDownloadLink = {
  /** The step that offers the app. */
  context: string
  enabled: boolean
  /** Where the app opens once it is installed. */
  locationPath: string
}

/**
 * Leads to the store, and from there back to the page that was open: when the app first runs, it finds
 * the page's address on the clipboard, or is told it by Android's store.
 */
export const useAppDownloadLinkGenerator = ({context, enabled, locationPath}: AppDownloadLink) => {
  const links = useDynamicLinksService()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const zorviConfig = useZorviConfig()
  const [busy, setBusy] = useState(false)
  const {data: dynamicLink = '', isLoading} = useQuery({
    enabled,
    queryFn: () =>
      links.generateLink({
        navigation: {forcedRedirectEnabled: true},
        path: locationPath,
        requireApp: true,
        zorviConfig,
      }),
    queryKey: ['useAppDownloadLinkGenerator', locationPath],
  })

  const onInstallPress = async () => {
    setBusy(true)
    logger.logEvent(AnalyticsEvent.InstallZorvi_Continue, {
      context,
      deepLink: locationPath,
      dynamicLink,
    })
    // Before the page goes.
    logger.flush()
    const {WEB_APP_DOMAIN} = GetZorviConfig(BuildVariantToString(BuildVariant.PRODUCTION))
    try {
      await copyText(WEB_APP_DOMAIN + locationPath)
    } catch {
      // The app then opens on its first screen.
    }
    navigation.goToExternalUri(dynamicLink)
    setBusy(false)
  }

  return {busy, isLoading, onInstallPress: () => void onInstallPress()}
}
