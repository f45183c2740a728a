import type {WebSocket} from 'ws'
import {personOf} from '../testWorld.ts'
import {ChangedPaths} from './ChangedPlaces.ts'
import {Connection} from './connection.ts'
import {Database} from './Database.ts'

/** A line to a database of its own, on which anybody signed in may read anything. */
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
  const told = () => sent.filter(({a}) => a === 'd').map(({b}) => b?.d)
  return {ask, database, receive, sent, told}
}

it('tells nothing more by a line whose token has run out, until a new one comes', () => {
  let exp = Date.now() / 1000 + 60
  const {ask, database, sent, told} = connect(() => ({exp}))

  ask('auth', {cred: 'token'})
  ask('q', {p: 'news'})
  database.write({news: 'first'})
  jest.useFakeTimers({now: Date.now() + 61_000})
  database.write({news: 'second'})
  expect(told()).toEqual([null, 'first'])
  expect(sent.at(-1)).toMatchObject({a: 'ac', b: {s: 'expired_token'}})
  exp += 3600
  ask('auth', {cred: 'token'})
  ask('q', {p: 'news'})
  expect(told()).toEqual([null, 'first', 'second'])
  jest.useRealTimers()
})

it.each([{t: 1}, {}])('tells a part of a list to who asks for no more, with the tag %j', tag => {
  const {ask, database, told} = connect()
  database.write({said: {early: {at: 1}, late: {at: 5}}})
  ask('auth', {cred: 'token'})
  ask('q', {p: 'said', q: {i: 'at', sp: 5}, ...tag})
  database.write({'said/early/text': 'secret', 'said/later': {at: 6}})
  expect(told()).toEqual([{late: {at: 5}}, {late: {at: 5}, later: {at: 6}}])
})

it.each([
  ['an action that is no text', {a: {toString: 1}, b: {}}],
  ['a path that is no text', {a: 'g', b: {p: {toString: 1}}}],
  ['a token that is no text', {a: 'auth', b: {cred: {toString: 1}}}],
  ['a list in place of its parts', {a: 'p', b: []}],
  ['a record made of a text, by a part of it', {a: 'p', b: {d: 'x', p: 'people/ann/name/first'}}],
])('refuses %s, and goes on', (_, request) => {
  const {ask, receive, sent} = connect()
  ask('auth', {cred: 'token'})
  receive({...request, r: 1})
  ask('s', {})
  expect(sent.map(({b}) => b?.s)).toEqual(['ok', 'invalid_argument', 'ok'])
})
