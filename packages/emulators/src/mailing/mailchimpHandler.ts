import {createHash} from 'node:crypto'
import {isRecord, isText} from '../checks.ts'
import {readJson, sendJson} from '../http.ts'
import type {Handler} from '../http.ts'
import type {World} from '../World.ts'

/** The account behind every key of 32 digits from 0 to f: two lists. */
const lists = [
  {id: 'a1b2c3d4e5', name: 'Newsletter'},
  {id: 'f6a7b8c9d0', name: 'Volunteers'},
]
const usualCount = 10

const readKey = (authorization = '') => {
  const [, encoded = ''] = /^Basic (.+)$/.exec(authorization) ?? []
  return Buffer.from(encoded, 'base64').toString().split(':').at(-1) ?? ''
}

const toKey = (email: string) => createHash('md5').update(email.toLowerCase()).digest('hex')

/** The paths of the mailing service that the back end uses, as that service documents them. */
export const createMailchimpHandler =
  (world: World): Handler =>
  async exchange => {
    const {path, request, url} = exchange
    const [, server, asked = ''] = /^\/mailchimp\/([^/]+)\/3\.0\/(.+)$/.exec(path) ?? []
    if (!server) return false
    const fail = (status: number, title: string) => sendJson(exchange, {status, title}, status)
    const key = readKey(request.headers.authorization)
    if (!/^[0-9a-f]{32}-/.test(key) || !key.endsWith(`-${server}`)) {
      return fail(401, 'API Key Invalid')
    }
    if (request.method === 'GET' && asked === 'ping') {
      return sendJson(exchange, {health_status: "Everything's Chimpy!"})
    }
    if (request.method === 'GET' && asked === 'lists') {
      const count = Number(url.searchParams.get('count') ?? usualCount)
      return sendJson(exchange, {lists: lists.slice(0, count), total_items: lists.length})
    }
    const list = lists.find(({id}) => asked === `lists/${id}`)
    if (request.method !== 'POST' || !list) return fail(404, 'Resource Not Found')

    const body = await readJson(request)
    const members = isRecord(body) && Array.isArray(body.members) ? body.members : []
    if (members.length > 500) return fail(400, 'Too many members')
    const stored = `mailchimp/${list.id}`
    const added: Record<string, unknown> = {}
    const errors: object[] = []
    for (const member of members.filter(isRecord)) {
      const email = isText(member.email_address) ? member.email_address : ''
      const place = `${stored}/${toKey(email)}`
      if (!email.includes('@')) errors.push({email_address: email, error: 'Invalid address'})
      else if (world.database.read(place) !== null || place in added) {
        errors.push({email_address: email, error: 'Already a list member'})
      } else added[place] = member
    }
    world.database.write(added)
    return sendJson(exchange, {
      error_count: errors.length,
      errors,
      total_created: Object.keys(added).length,
    })
  }
