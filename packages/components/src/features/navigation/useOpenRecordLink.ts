import {useZorviConfig} from '../../config/ZorviConfigContext'
import {parseUrl} from '../../ui/text/parseUrl'
import {useLoggingService} from '../analytics/LoggingContext'
import {openPath} from './openPath'
import {pathOfLink} from './ownLinks'
import {useZorviNavigation} from './useZorviNavigation'

const openedSchemes = ['http:', 'https:', 'mailto:', 'tel:']

const anyMember = {communityIds: [], hasDeveloperPages: false, isSignedIn: true, isTest: true}

/**
 * Opens a link that came with a record. Whoever wrote it may lead people to screens and addresses,
 * but not sign them out or whatever else a path of the app can do.
 */
export const useOpenRecordLink = () => {
  const config = useZorviConfig()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const isScreen = (path: string) => openPath(path, anyMember, logger).type === 'screen'

  return (link = '') => {
    if (link.startsWith('/')) {
      if (isScreen(link)) navigation.goToDeepLink(link)
      return
    }
    if (!openedSchemes.includes(parseUrl(link)?.protocol ?? '')) return
    // The system brings addresses of the app's own pages back to the app.
    const ownPath = pathOfLink(link, config)
    if (ownPath === undefined || isScreen(ownPath)) navigation.goToExternalUri(link)
  }
}
