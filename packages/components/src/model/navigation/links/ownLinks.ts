import {Hosts} from '@/config/settings'
import type {ZorviConfig} from '@/config/ZorviConfig'
import {parseUrl} from '@/translations/parseUrl'

export type LinkHosts = Pick<ZorviConfig, 'DEEP_LINK_SCHEME' | 'UNIVERSAL_LINK_HOST_NAMES'>

const isWebLink = ({protocol}: URL) => protocol === 'https:' || protocol === 'http:'

/** Whether a text is a web link to the app's pages. */
export const isUniversalLink = (text: string, {UNIVERSAL_LINK_HOST_NAMES}: LinkHosts) => {
  const url = parseUrl(text)
  return !!url && isWebLink(url) && UNIVERSAL_LINK_HOST_NAMES.includes(url.host)
}

/** The app path of a link, or undefined if the link leads out of the app. */
export const pathOfLink = (link: string, config: LinkHosts) => {
  // Bare paths get the scheme "zorvi" in every build variant.
  const scheme = [config.DEEP_LINK_SCHEME, 'zorvi'].find(
    name => name && link.toLowerCase().startsWith(`${name}://`),
  )
  if (scheme) return link.slice(scheme.length + 3)
  const url = parseUrl(link)
  const webHosts = [Hosts.webProduction, Hosts.webBeta, Hosts.webAlpha]
  if (!url || !isWebLink(url)) return undefined
  return [...webHosts, ...config.UNIVERSAL_LINK_HOST_NAMES].includes(url.host)
    ? url.pathname + url.search
    : undefined
}
