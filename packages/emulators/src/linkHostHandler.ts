import {textsOf} from './checks.ts'
import {inDeviceLanguage, type BilingualText} from './records/readerLanguage.ts'
import {readGroup} from './records/groups.ts'
import {escapeHtml, readJson, redirect, sendJson, sendPage} from './http.ts'
import type {Exchange, Handler} from './http.ts'
import {newId} from './ids.ts'
import type {LinkPreview, SharedLink, World} from './World.ts'

const openInApp: BilingualText = [
  'Open this link in the app.',
  'このリンクはアプリで開いてください。',
]
const leadsNowhere: BilingualText = ['This link leads nowhere.', 'このリンクは無効です。']

/** Fixed links, for leaders of other groups. */
const pathsOfFixedLinks: Readonly<Record<string, string>> = {
  '/collaborate': '/newGroup',
  '/join': '/newGroup',
}

const isWebAddress = (text: string) => URL.canParse(text) && /^https?:/i.test(text)

/** Reads a link as the app creates it: with the address that it leads to, and the texts of its preview. */
const readLongLink = ({searchParams}: URL): SharedLink | null => {
  const read = (name: string) => searchParams.get(name) ?? ''
  const preview = {description: read('sd'), imageUrl: read('si'), title: read('st')}
  return isWebAddress(read('link')) ? {preview, target: read('link')} : null
}

/**
 * Messengers and social networks fetch a link to preview it. Case matters: "CUBOT" is a brand of phones.
 */
const isPreviewed = ({request}: Exchange) =>
  /[a-z][Bb]ot\b|facebookexternalhit|WhatsApp|SkypeUriPreview/.test(
    request.headers['user-agent'] ?? '',
  )

/** The texts come from the link, so anybody can have written them. */
const sendPreview = ({response}: Exchange, {description, imageUrl, title}: LinkPreview) => {
  const properties = {description, image: isWebAddress(imageUrl) ? imageUrl : '', title}
  const tags = Object.entries(properties)
    .filter(([, content]) => content !== '')
    .map(([name, content]) => `<meta property="og:${name}" content="${escapeHtml(content)}">`)
  response.writeHead(200, {'Content-Type': 'text/html; charset=utf-8', Vary: 'User-Agent'})
  response.end(`<!doctype html><title>${escapeHtml(title)}</title>${tags.join('')}`)
  return true
}

/** Answers like the hosts of shared links and of groups' short links. */
export const createLinkHostHandler = (world: World): Handler => {
  const open = (exchange: Exchange, link: SharedLink | null | undefined) => {
    if (!link) return sendPage(exchange, inDeviceLanguage(exchange, leadsNowhere), 404)
    if (link.preview?.title && isPreviewed(exchange)) return sendPreview(exchange, link.preview)
    if (!world.pageOrigin) return sendPage(exchange, inDeviceLanguage(exchange, openInApp))
    // Only the path is used: anybody can create a link, and it must not lead to another site.
    const {pathname, search} = new URL(link.target)
    return redirect(exchange, world.pageOrigin + pathname + search)
  }

  return async exchange => {
    const {origin, path, request, url} = exchange
    if (request.method === 'POST' && path === '/v1/shortLinks') {
      const {longDynamicLink = ''} = textsOf(await readJson(request))
      const link = URL.canParse(longDynamicLink) ? readLongLink(new URL(longDynamicLink)) : null
      if (!link) {
        return sendJson(exchange, {error: {code: 400, message: 'No link to shorten'}}, 400)
      }
      const code = newId(8)
      world.shortLinks.set(code, link)
      const shortLink = `${origin}/s/${code}`
      return sendJson(exchange, {previewLink: `${shortLink}?d=1`, shortLink})
    }
    if (request.method !== 'GET') return false
    if (path === '/' && url.searchParams.has('link')) return open(exchange, readLongLink(url))
    if (path.startsWith('/s/')) return open(exchange, world.shortLinks.get(path.slice(3)))
    const fixedPath = pathsOfFixedLinks[path]
    if (fixedPath) return open(exchange, {target: origin + fixedPath})

    // People copy the link from posters, with capital letters or a final slash.
    const name = /^\/([a-z0-9-]{1,50})\/?$/i.exec(path)?.[1]?.toLowerCase()
    const groupId = name && world.database.read<string>(`vanityUrls/${name}`)
    if (!groupId) return false
    const {
      communityName = '',
      description = '',
      heroImageUrl,
      iconUrl = '',
    } = readGroup(world.database, groupId) ?? {}
    const preview = {description, imageUrl: heroImageUrl || iconUrl, title: communityName}
    return open(exchange, {preview, target: `${origin}/g/${groupId}`})
  }
}
