import {useQuery} from '@tanstack/react-query'
import {useState} from 'react'
import {BuildVariant, BuildVariantToString} from '@/config/buildVariants'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useDynamicLinksService} from '@/model/data/shortLinks/DynamicLinksService'
import {copyAppLink} from '@/model/device/copyText'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

type AppDownloadLink = {
  /** The flow's name in analytics events. */
  context: string
  enabled: boolean
  /** The path that the app opens after its installation. */
  locationPath: string
}

/**
 * Opens the app store. On its first start, the app opens the given path: it reads the URL from the
 * clipboard, or on Android from the Play Store's install referrer.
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
    // The browser is about to leave the page.
    logger.flush()
    const {WEB_APP_DOMAIN} = GetZorviConfig(BuildVariantToString(BuildVariant.PRODUCTION))
    const copying = copyAppLink(WEB_APP_DOMAIN + locationPath)
    // Safari only opens a window during the press, so it opens before the link is copied.
    navigation.goToExternalUri(dynamicLink)
    // If copying fails, the app starts on its home screen.
    await copying.catch(() => undefined)
    setBusy(false)
  }

  return {busy, isLoading, onInstallPress: () => void onInstallPress()}
}
