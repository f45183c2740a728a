import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {resolveDynamicLink} from '@/model/data/shortLinks/resolveDynamicLink'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {parseUrl} from '@/translations/parseUrl'

/** Opens a link from a text: inside the app if it links to the app, otherwise in the browser. */
export const useOpenLink = () => {
  const {FIREBASE_DYNAMIC_LINK_HOST_NAMES, UNIVERSAL_LINK_HOST_NAMES} = useZorviConfig()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const openRecordLink = useOpenRecordLink()

  const resolve = async (link: string) => {
    try {
      return new URL(await resolveDynamicLink(link))
    } catch (error) {
      logger.logError(error, 'failed to resolve dynamic link hyperlink', {rawUrl: link})
      return undefined
    }
  }

  return async (link: string) => {
    const url = parseUrl(link)
    const host = url?.host.toLowerCase() ?? ''
    const target = FIREBASE_DYNAMIC_LINK_HOST_NAMES.includes(host) ? await resolve(link) : undefined
    const ownUrl = target ?? (UNIVERSAL_LINK_HOST_NAMES.includes(host) ? url : undefined)
    if (ownUrl) openRecordLink(ownUrl.pathname + ownUrl.search, {above: true})
    else navigation.goToExternalUri(link)
  }
}
