import type {WebSocket} from 'ws'
import {personOf} from '../testWorld.ts'
import {ChangedPlaces} from './ChangedPlaces.ts'
import {Connection} from './connection.ts'
import {Database} from './Database.ts'

it('tells nothing more by a line whose token has run out, until a new one comes', () => {
  const sent: {a?: string; b?: {d?: unknown; s?: string}}[] = []
  const socket: Partial<WebSocket> = {send: (text: string) => sent.push(JSON.parse(text).d)}
  const database = new Database()
  let exp = Date.now() / 1000 + 60
  const connection = new Connection(socket as WebSocket, {
    database,
    findPerson: () => ({...personOf('ann'), claims: {exp}}),
    isAllowed: (_operation, _path, person) => person !== null,
    print: () => undefined,
    publishAll: () => undefined,
  })
  database.onChange(paths => {
    const changed = new ChangedPlaces()
    changed.add(paths)
    connection.publish(changed)
  })
  const ask = (a: string, b: object) =>
    connection.receive(JSON.stringify({d: {a, b, r: 1}, t: 'd'}))
  const told = () => sent.filter(({a}) => a === 'd').map(({b}) => b?.d)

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
