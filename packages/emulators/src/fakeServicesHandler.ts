import {isRecord, textsOf} from './checks.ts'
import {readText} from './functions/callable.ts'
import {readJson, sendJson} from './http.ts'
import type {Handler} from './http.ts'
import {newId} from './ids.ts'
import {isKnownPushToken} from './notifications/inbox.ts'
import type {World} from './World.ts'
import {sampleAddressBook} from './samples/sampleContacts.ts'

const sinkNames = ['amplitude', 'mixpanel', 'sentry', 'statsig']

/** Fakes for services that the official Firebase emulators don't cover. */
export const createFakeServicesHandler =
  (world: World): Handler =>
  async exchange => {
    const {path, request} = exchange
    const isPost = request.method === 'POST'

    if (isPost && /^\/v1\/projects\/[^/]+\/installations$/.test(path)) {
      const body = await readJson(request)
      const fid = isRecord(body) && typeof body.fid === 'string' ? body.fid : newId(22)
      const authToken = {expiresIn: '604800s', token: newId(40)}
      return sendJson(exchange, {authToken, fid, refreshToken: newId(40)})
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
