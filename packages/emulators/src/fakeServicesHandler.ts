import {isRecord, textsOf} from './checks.ts'
import {readText} from './functions/callable.ts'
import {readJson, redirect, sendJson, sendPage} from './http.ts'
import type {Handler} from './http.ts'
import {newId} from './ids.ts'
import {isKnownPushToken} from './notifications/inbox.ts'
import {inDeviceLanguage, type BilingualText} from './records/readerLanguage.ts'
import type {World} from './World.ts'
import {sampleAddressBook} from './samples/sampleContacts.ts'

const openInApp: BilingualText = [
  'Open this link in the app.',
  'このリンクはアプリで開いてください。',
]

const sinkNames = ['amplitude', 'mixpanel', 'sentry', 'statsig']

/** Keeps the path of a short link's target, and replaces its host with that of the web app. */
const toPageUrl = (target: string, {pageOrigin}: World) => {
  const {pathname, search} = new URL(target)
  return pageOrigin + pathname + search
}

/** Fakes for services that the official Firebase emulators don't cover. */
export const createFakeServicesHandler =
  (world: World): Handler =>
  async exchange => {
    const {origin, path, request} = exchange
    const isPost = request.method === 'POST'

    if (isPost && /^\/v1\/projects\/[^/]+\/installations$/.test(path)) {
      const body = await readJson(request)
      const fid = isRecord(body) && typeof body.fid === 'string' ? body.fid : newId(22)
      const authToken = {expiresIn: '604800s', token: newId(40)}
      return sendJson(exchange, {authToken, fid, refreshToken: newId(40)})
    }

    if (isPost && path === '/v1/shortLinks') {
      const body = await readJson(request)
      const {longDynamicLink: link = ''} = textsOf(body)
      const target = URL.canParse(link) ? (new URL(link).searchParams.get('link') ?? '') : ''
      if (!/^https?:/i.test(target) || !URL.canParse(target)) {
        return sendJson(exchange, {error: {code: 400, message: 'No link to shorten'}}, 400)
      }
      const code = newId(8)
      world.shortLinks.set(code, {target})
      const shortLink = `${origin}/s/${code}`
      return sendJson(exchange, {previewLink: `${shortLink}?d=1`, shortLink})
    }
    if (path.startsWith('/s/')) {
      const shortLink = world.shortLinks.get(path.slice(3))
      if (!shortLink) {
        const message = ['This link leads nowhere.', 'このリンクは無効です。'] as const
        return sendPage(exchange, inDeviceLanguage(exchange, message), 404)
      }
      return world.pageOrigin
        ? redirect(exchange, toPageUrl(shortLink.target, world))
        : sendPage(exchange, inDeviceLanguage(exchange, openInApp))
    }

    // A group's vanity URL.
    if (request.method === 'GET' && /^\/[a-z0-9-]{1,50}$/.test(path) && world.pageOrigin) {
      const groupId = world.database.read<string>(`vanityUrls${path}`)
      if (groupId) return redirect(exchange, `${world.pageOrigin}/g/${groupId}`)
    }

    // The web app can't open an SMS app, so it sends text messages here.
    if (isPost && path === '/texts') {
      const {body = '', phoneNumber = ''} = textsOf(await readJson(request))
      world.sendText(phoneNumber, body)
      return sendJson(exchange, {})
    }

    if (path === '/sample-contacts') return sendJson(exchange, {contacts: sampleAddressBook()})

    if (path === '/updates/check') return sendJson(exchange, {update: world.pendingUpdate})

    if (isPost && path === '/push/tokens') return sendJson(exchange, {token: `push-${newId(32)}`})

    // The endpoint of Firebase Cloud Messaging that sends one message.
    if (isPost && /^\/v1\/projects\/[^/]+\/messages:send$/.test(path)) {
      const body = await readJson(request)
      const message = isRecord(body) && isRecord(body.message) ? body.message : {}
      const token = readText(message, 'token')
      if (!isKnownPushToken(world, token)) {
        return sendJson(exchange, {error: {code: 404, status: 'UNREGISTERED'}}, 404)
      }
      return world.sendPush(token, {data: textsOf(message.data)}) === 'sent'
        ? sendJson(exchange, {name: `projects/local/messages/${newId(16)}`})
        : sendJson(exchange, {error: {code: 400, status: 'INVALID_ARGUMENT'}}, 400)
    }

    const sink = path.startsWith('/sinks/') ? path.slice(7) : ''
    if (sinkNames.includes(sink)) {
      const records = world.sinks.get(sink) ?? []
      if (request.method === 'GET') return sendJson(exchange, {records})
      if (request.method === 'DELETE') world.sinks.delete(sink)
      else {
        const body = await readJson(request)
        world.sinks.set(sink, [...records, ...(Array.isArray(body) ? body : [body])].slice(-20_000))
      }
      return sendJson(exchange, {})
    }
    return false
  }
