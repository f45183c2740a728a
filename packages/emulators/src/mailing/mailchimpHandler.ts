import {createHash} from 'node:crypto'
import {isRecord, isText} from '../checks.ts'
import {readJson, sendJson} from '../http.ts'
import type {Handler} from '../http.ts'
import type {World} from '../World.ts'

/** The audiences of the fake account. Any key of 32 hexadecimal digits is valid. */
const lists = [
  {id: 'a1b2c3d4e5', name: 'Newsletter'},
  {id: 'f6a7b8c9d0', name: 'Volunteers'},
]
const defaultCount = 10

const readKey = (authorization = '') => {
  const [, encoded = ''] = /^Basic (.+)$/.exec(authorization) ?? []
  return Buffer.from(encoded, 'base64').toString().split(':').at(-1) ?? ''
}

const toKey = (email: string) => createHash('md5').update(email.toLowerCase()).digest('hex')

/** A fake of the parts of Mailchimp's API that the back end uses. */
export const createMailchimpHandler =
  (world: World): Handler =>
  async exchange => {
    const {request, url} = exchange
    const [, server, resource = ''] = /^\/mailchimp\/([^/]+)\/3\.0\/(.+)$/.exec(exchange.path) ?? []
    if (!server) return false
    const fail = (status: number, title: string) => sendJson(exchange, {status, title}, status)
    const key = readKey(request.headers.authorization)
    if (!/^[0-9a-f]{32}-/.test(key) || !key.endsWith(`-${server}`)) {
      return fail(401, 'API Key Invalid')
    }
    if (request.method === 'GET' && resource === 'ping') {
      return sendJson(exchange, {health_status: "Everything's Chimpy!"})
    }
    if (request.method === 'GET' && resource === 'lists') {
      const count = Number(url.searchParams.get('count') ?? defaultCount)
      return sendJson(exchange, {lists: lists.slice(0, count), total_items: lists.length})
    }
    const list = lists.find(({id}) => resource === `lists/${id}`)
    if (request.method !== 'POST' || !list) return fail(404, 'Resource Not Found')

    const body = await readJson(request)
    const members = isRecord(body) && Array.isArray(body.members) ? body.members : []
    if (members.length > 500) return fail(400, 'Too many members')
    const stored = `mailchimp/${list.id}`
    const added: Record<string, unknown> = {}
    const errors: object[] = []
    for (const member of members.filter(isRecord)) {
      const email = isText(member.email_address) ? member.email_address : ''
      const path = `${stored}/${toKey(email)}`
      if (!email.includes('@')) errors.push({email_address: email, error: 'Invalid address'})
      else if (world.database.read(path) !== null || path in added) {
        errors.push({email_address: email, error: 'Already a list member'})
      } else added[path] = member
    }
    world.database.write(added)
    return sendJson(exchange, {
      error_count: errors.length,
      errors,
      total_created: Object.keys(added).length,
    })
  }
