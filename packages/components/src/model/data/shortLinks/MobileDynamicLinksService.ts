import {Addresses, Hosts} from '@/config/settings'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {playStorePage} from '@/model/navigation/links/playStorePage'
import {postJson} from '../postJson'
import type {DynamicLinkRequest, DynamicLinksService} from './DynamicLinksService'

/** Messengers only show the beginning. A group's whole description could make the link too long to open. */
const maxDescriptionLength = 200

const linkParameters = ({
  navigation,
  path,
  requireApp,
  social,
  zorviConfig,
}: DynamicLinkRequest) => ({
  link: zorviConfig.WEB_APP_DOMAIN + path,
  ...(requireApp && {
    // Android phones without the app open this page.
    afl: playStorePage(zorviConfig.ANDROID_PACKAGE_NAME, zorviConfig.WEB_APP_DOMAIN + path),
    apn: zorviConfig.ANDROID_PACKAGE_NAME,
    ibi: zorviConfig.IOS_BUNDLE_ID,
    isi: Addresses.appStoreId,
  }),
  ...(navigation?.forcedRedirectEnabled && {efr: '1'}),
  sd: Array.from(social?.description ?? '')
    .slice(0, maxDescriptionLength)
    .join(''),
  si: social?.imageUrl ?? '',
  st: social?.title ?? '',
})

/** Omits empty parameters, to keep the link readable. */
const buildLongLink = (request: DynamicLinkRequest) => {
  const query = Object.entries(linkParameters(request))
    .filter(([, value]) => value !== '')
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  const host = `${request.zorviConfig.FIREBASE_DYNAMIC_LINK_URL_SCHEME}.${Hosts.link}`
  return `https://${host}/?${query.join('&')}`
}

const shorten = async (longDynamicLink: string) => {
  const {shortLink} = await postJson(Addresses.shortLinkService, {
    longDynamicLink,
    suffix: {option: 'SHORT'},
  })
  if (typeof shortLink !== 'string' || !shortLink)
    throw new Error('The service returned no short link')
  return shortLink
}

export class MobileDynamicLinksService implements DynamicLinksService {
  async generateLink(request: DynamicLinkRequest) {
    return buildLongLink(request)
  }

  async generateShortLink(request: DynamicLinkRequest, logger: Pick<LoggingService, 'logError'>) {
    const longLink = buildLongLink(request)
    if (!Addresses.shortLinkService) return longLink
    try {
      return await shorten(longLink)
    } catch (error) {
      logger.logError(error, 'link shortening failed', {path: request.path})
      return longLink
    }
  }
}
