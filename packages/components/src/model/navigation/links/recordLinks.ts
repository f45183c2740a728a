import {parseUrl} from '@/translations/parseUrl'
import {type LinkHosts, pathOfLink} from './ownLinks'
import {readPath} from './pathSegments'

/**
 * Text with a scheme is meant as a URL, even if it isn't a valid one, and never as a path of the
 * app.
 */
const hasScheme = /^\s*[a-z][a-z\d+.-]*:/i

const outsideProtocols = ['http:', 'https:', 'mailto:', 'tel:']
/** Paths that run a command instead of opening a screen. */
const commands = ['reset', 'signin', 'signout', 'test']

/**
 * Decides what a link from a database record may open. Other users can write these links, so only
 * web pages, e-mail addresses, phone numbers and screens are allowed.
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
