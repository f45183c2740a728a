import {parseUrl} from '@/translations/parseUrl'
import {type LinkHosts, pathOfLink} from './ownLinks'
import {readPath} from './pathSegments'

/** Such a text means an address, also when it makes none: it is no path of the app. */
const hasScheme = /^\s*[a-z][a-z\d+.-]*:/i

const outsideProtocols = ['http:', 'https:', 'mailto:', 'tel:']
/** Paths of the app that do something instead of opening a screen. */
const commands = ['reset', 'signin', 'signout', 'test']

/**
 * What a link out of a record may open: somebody else wrote it, and whoever presses it expects a
 * page. Anything else opens nothing.
 */
export const readRecordLink = (
  link: string,
  hosts: LinkHosts,
): {path: string} | {uri: string} | null => {
  if (link === '') return null
  const url = parseUrl(link)
  if (!url && hasScheme.test(link)) return null
  const path = url ? pathOfLink(link, hosts) : link
  if (path === undefined) return outsideProtocols.includes(url?.protocol ?? '') ? {uri: link} : null
  const words = readPath(path).segments?.join('/')
  return words === undefined || commands.includes(words) ? null : {path}
}
