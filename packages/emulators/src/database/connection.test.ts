import type {WebSocket} from 'ws'
import {personOf} from '../testWorld.ts'
import {ChangedPaths} from './ChangedPaths.ts'
import {Connection} from './connection.ts'
import {Database} from './Database.ts'

/** Connects to an empty database that every signed-in user can read and write. */
function connect(claims: () => Record<string, unknown> = () => ({})) {
  const sent: {a?: string; b?: {d?: unknown; s?: string}}[] = []
  const socket: Partial<WebSocket> = {send: (text: string) => sent.push(JSON.parse(text).d)}
  const database = new Database()
  const connection = new Connection(socket as WebSocket, {
    database,
    findPerson: () => ({...personOf('ann'), claims: claims()}),
    isSignedOut: () => false,
    isAllowed: (_operation, _path, person) => person !== null,
    runOnce: (_person, _requestId, write) => write(),
    print: () => undefined,
    publishAll: () => undefined,
  })
  database.onChange(paths => {
    const changed = new ChangedPaths()
    changed.add(paths)
    connection.publish(changed)
  })
  const receive = (d: object) => connection.receive(JSON.stringify({d, t: 'd'}))
  const ask = (a: string, b: object) => receive({a, b, r: 1})
  const listSentValues = () => sent.filter(({a}) => a === 'd').map(({b}) => b?.d)
  return {ask, database, listSentValues, receive, sent}
}

it('sends no changes after the token has expired, until the client sends a new one', () => {
  let exp = Date.now() / 1000 + 60
  const {ask, database, listSentValues, sent} = connect(() => ({exp}))

  ask('auth', {cred: 'token'})
  ask('q', {p: 'news'})
  database.write({news: 'first'})
  jest.useFakeTimers({now: Date.now() + 61_000})
  database.write({news: 'second'})
  expect(listSentValues()).toEqual([null, 'first'])
  expect(sent.at(-1)).toMatchObject({a: 'ac', b: {s: 'expired_token'}})
  exp += 3600
  ask('auth', {cred: 'token'})
  ask('q', {p: 'news'})
  expect(listSentValues()).toEqual([null, 'first', 'second'])
  jest.useRealTimers()
})

it.each([{t: 1}, {}])(
  'sends a filtered listener only the matching children, with the tag field %j',
  tagField => {
    const {ask, database, listSentValues} = connect()
    database.write({said: {early: {at: 1}, late: {at: 5}}})
    ask('auth', {cred: 'token'})
    ask('q', {p: 'said', q: {i: 'at', sp: 5}, ...tagField})
    database.write({'said/early/text': 'secret', 'said/later': {at: 6}})
    expect(listSentValues()).toEqual([{late: {at: 5}}, {late: {at: 5}, later: {at: 6}}])
  },
)

it.each([
  ['an action that isn’t a string', {a: {toString: 1}, b: {}}],
  ['a path that isn’t a string', {a: 'g', b: {p: {toString: 1}}}],
  ['a token that isn’t a string', {a: 'auth', b: {cred: {toString: 1}}}],
  ['an array as the body', {a: 'p', b: []}],
  ['a write below a text field', {a: 'p', b: {d: 'x', p: 'people/ann/name/first'}}],
])('rejects %s, and handles the next request', (_, request) => {
  const {ask, receive, sent} = connect()
  ask('auth', {cred: 'token'})
  receive({...request, r: 1})
  ask('s', {})
  expect(sent.map(({b}) => b?.s)).toEqual(['ok', 'invalid_argument', 'ok'])
})
