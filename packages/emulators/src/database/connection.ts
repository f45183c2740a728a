import type {WebSocket} from 'ws'
import {baseValuesPath, readRequestId} from '../threeWayMerge.ts'
import {isRecord} from '../checks.ts'
import {parseJson} from '../json.ts'
import {NotPersistedError} from '../persistence/Journal.ts'
import type {Person} from '../signIn/Accounts.ts'
import {validateFields} from '../validateFields.ts'
import type {ChangedPaths} from './ChangedPlaces.ts'
import {startsWith, toPath} from './Database.ts'
import type {Database, Path} from './Database.ts'
import {LiveWindow} from './LiveWindow.ts'
import {readQuery, selectWindow} from './queries.ts'
import type {Query} from './queries.ts'
import {hashValue, InvalidValueError, toStored, unwrap} from './values.ts'

export type Operation = 'read' | 'write'

type Services = {
  database: Database
  isAllowed: (
    operation: Operation,
    path: Path,
    person: Person | null,
    value?: unknown,
    query?: Query,
  ) => boolean
  print: (line: string) => void
  findPerson: (token: string) => Person | null
  /** Whether the phone was signed out since it got its token. */
  isSignedOut: (person: Person) => boolean
  /** Does nothing where the same person has written by the same id before; `write` answers whether it did. */
  runOnce: (person: Person | null, requestId: string | undefined, write: () => boolean) => void
  /** Tells all clients at once what has changed by now. */
  publishAll: () => void
}

type Listener = {path: Path; query: Query; tag: unknown; window: LiveWindow | null}
type Change = readonly [Path, unknown]
type Body = Record<string, unknown>
type Answer = {s: string; d: unknown}

const isSignIn = (action: string) => ['auth', 'gauth', 'unauth'].includes(action)

const ok: Answer = {s: 'ok', d: ''}
const denied: Answer = {s: 'permission_denied', d: 'Permission denied'}

/** As long as the real service takes. */
export const maxMessageLength = 16 * 1024 * 1024

/** All of them are written in one go, while everybody else waits. */
const maxDisconnectWrites = 100

function readText(body: Body, part: string) {
  const text = body[part]
  if (typeof text !== 'string') throw new InvalidValueError(`The request has no text "${part}"`)
  return text
}

const readPath = (body: Body) => toPath(readText(body, 'p'))

const listenerKey = (path: Path, query: unknown) =>
  `${path.join('/')}?${JSON.stringify(query ?? {})}`

function checkChanges(changes: readonly Change[]) {
  for (const [path, value] of changes) {
    // With all that it stands in: a part written into a text would make a record of it.
    if (value !== null)
      validateFields(
        path.reduceRight((part, key) => ({[key]: part}), value),
        '',
      )
  }
  // Each is judged alone: a record and something in it can't change in one step.
  const places = new Set(changes.map(([path]) => path.join('/')))
  for (const [path] of changes) {
    if (path.some((_, depth) => depth > 0 && places.has(path.slice(0, depth).join('/')))) {
      throw new InvalidValueError('An update names a place and one below it')
    }
  }
}

/** One client's conversation: what it listens to, who it is, and what happens when it goes. */
export class Connection {
  private person: Person | null = null
  private readonly listeners = new Map<string, Listener>()
  private atDisconnect: {changes: Change[]; person: Person | null}[] = []
  private frames: {missing: number; text: string} | null = null
  private readonly socket: WebSocket
  private readonly services: Services

  constructor(socket: WebSocket, services: Services) {
    this.socket = socket
    this.services = services
  }

  sendHandshake(session: string, host: string) {
    this.send({t: 'c', d: {t: 'h', d: {ts: Date.now(), v: '5', h: host, s: session}}})
  }

  /** Long texts arrive as a count followed by that many pieces; a lone "0" keeps the line open. */
  receive(text: string) {
    if (this.frames) {
      this.frames.text += text
      this.frames.missing -= 1
      if (this.frames.text.length > maxMessageLength) {
        this.socket.terminate()
        return
      }
      if (this.frames.missing > 0) return
      text = this.frames.text
      this.frames = null
    } else if (/^\d{1,6}$/.test(text)) {
      if (Number(text) > 0) this.frames = {missing: Number(text), text: ''}
      return
    }
    let message: unknown
    try {
      message = parseJson(text)
    } catch {
      this.socket.close()
      return
    }
    if (!isRecord(message) || !isRecord(message.d)) return
    if (message.t === 'c') {
      if (message.d.t === 'p') this.send({t: 'c', d: {t: 'o', d: {}}})
      return
    }
    const answer = this.respond(message.d)
    if (answer) this.send({t: 'd', d: {r: message.d.r, b: answer}})
  }

  /** Whatever goes wrong with one request refuses that request: the others' lines run here too. */
  private respond(request: Body): Answer | null {
    try {
      const action = readText(request, 'a')
      // What has no answer yet is asked again.
      if (!isSignIn(action) && this.expireSignIn()) return null
      return this.answer(action, isRecord(request.b) ? request.b : {})
    } catch (error) {
      if (error instanceof InvalidValueError) return {s: 'invalid_argument', d: error.message}
      if (error instanceof NotPersistedError) return {s: error.code, d: error.message}
      console.error('Database request failed', error)
      return {s: 'internal_error', d: 'The request failed'}
    }
  }

  close() {
    this.listeners.clear()
    const last = this.atDisconnect
    this.atDisconnect = []
    try {
      for (const {changes, person} of last) {
        // Whoever was banned meanwhile leaves nothing behind.
        this.person = person
        if (this.mayWrite(changes)) this.services.database.apply(changes, person?.userId)
      }
    } catch (error) {
      console.error('What a client left for its end failed', error)
    }
  }

  /**
   * A line may stay open for days, the right to it lasts as long as its token and its session. The client
   * then comes back with a new one and asks for all of it again, or learns that it was signed out.
   */
  private expireSignIn() {
    const expiresAt = Number(this.person?.claims.exp) * 1000
    const isOver = this.person !== null && this.services.isSignedOut(this.person)
    if (!isOver && !(expiresAt < Date.now())) return false
    this.person = null
    this.listeners.clear()
    this.send({t: 'd', d: {a: 'ac', b: {s: 'expired_token', d: 'The ID token has expired'}}})
    return true
  }

  /** Tells this client what of its listened data has changed, in the order in which it was written. */
  publish(changed: ChangedPaths) {
    if (this.expireSignIn()) return
    const concerned = [...this.listeners.values()].flatMap(listener => {
      const found = changed.find(listener.path)
      return found ? [{...found, listener}] : []
    })
    concerned.sort((one, other) => one.changedIn - other.changedIn)
    for (const {listener, paths} of concerned) this.pushChanges(listener, paths)
  }

  /** Takes away the listeners that this person may no longer have. */
  recheck() {
    if (this.expireSignIn()) return
    for (const [key, listener] of this.listeners) {
      if (this.mayRead(listener.path, listener.query)) continue
      this.listeners.delete(key)
      const query = listener.window ? {q: [listener.query]} : {}
      this.send({t: 'd', d: {a: 'c', b: {p: listener.path.join('/'), ...query}}})
    }
  }

  private answer(action: string, body: Body): Answer {
    switch (action) {
      case 's':
        return ok
      case 'auth':
      case 'gauth':
        return this.signIn(readText(body, 'cred'))
      case 'unauth':
        this.person = null
        this.recheck()
        return ok
      case 'q':
        return this.listen(body)
      case 'n':
        this.listeners.delete(listenerKey(readPath(body), body.q))
        return ok
      case 'g': {
        const path = readPath(body)
        const query = readQuery(body.q)
        if (!this.mayRead(path, query)) return denied
        return {s: 'ok', d: selectWindow(this.get(path), query)}
      }
      case 'p':
      case 'm':
        return this.write(action, body)
      case 'o':
      case 'om': {
        const changes = this.toChanges(action === 'om', body)
        if (!this.mayWrite(changes)) return denied
        checkChanges(changes)
        const left = this.atDisconnect.reduce((sum, known) => sum + known.changes.length, 0)
        if (left + changes.length > maxDisconnectWrites) {
          throw new InvalidValueError('Too much is left for the end')
        }
        // Found invalid only when the client has gone, nobody could be told.
        for (const [, value] of changes) toStored(value, null, 0)
        this.atDisconnect.push({changes, person: this.person})
        return ok
      }
      case 'oc': {
        const path = readPath(body)
        this.atDisconnect = this.atDisconnect.map(({changes, person}) => ({
          changes: changes.filter(([target]) => !startsWith(target, path)),
          person,
        }))
        return ok
      }
      default:
        return {s: 'invalid_request', d: `Unknown action "${action}"`}
    }
  }

  private signIn(token: string): Answer {
    this.person = this.services.findPerson(token)
    if (!this.person) return {s: 'invalid_token', d: 'The ID token is invalid or has expired'}
    this.recheck()
    return {s: 'ok', d: {auth: {uid: this.person.userId}}}
  }

  private listen(body: Body): Answer {
    const path = readPath(body)
    const query = readQuery(body.q)
    if (!this.mayRead(path, query)) return denied
    // Tag or none: whoever may see a part of a list alone hears of no more.
    const isWhole = body.t === undefined && Object.keys(query).every(part => part === 'i')
    const window = isWhole ? null : new LiveWindow(query)
    const listener = {path, query, tag: body.t, window}
    this.listeners.set(listenerKey(path, body.q), listener)
    this.pushChanges(listener, [[]])
    return ok
  }

  private write(action: 'm' | 'p', body: Body): Answer {
    const {others, requestId} = readRequestId(this.toChanges(action === 'm', body))
    // What was written and sent again, because the line broke before the answer, stays as it is by now.
    let answer = ok
    this.services.runOnce(this.person, requestId, () => {
      answer = this.change(others, body.h)
      return answer === ok
    })
    // Once it has the answer, the client shows what the back end has told it, no longer its own.
    this.services.publishAll()
    return answer
  }

  private change(named: readonly Change[], hash: unknown): Answer {
    if (!this.mayWrite(named)) return denied
    const changes = named.filter(([[area]]) => area !== baseValuesPath)
    checkChanges(changes)
    if (typeof hash === 'string' && changes[0]) {
      if (hashValue(this.get(changes[0][0])) !== hash) return {s: 'datastale', d: ''}
    }
    this.services.database.apply(changes, this.person?.userId)
    return ok
  }

  private toChanges(isUpdate: boolean, body: Body): Change[] {
    const path = readPath(body)
    if (isUpdate && !isRecord(body.d)) throw new InvalidValueError('An update needs named children')
    const changes: Change[] = isUpdate
      ? Object.entries(body.d as Body).map(([key, value]) => [
          [...path, ...toPath(key)],
          unwrap(value),
        ])
      : [[path, unwrap(body.d)]]
    return changes
  }

  /** The paths lead on from the listener's own; an empty one stands for all of it. */
  private pushChanges({path, tag, window}: Listener, paths: readonly Path[]) {
    const [first = [], ...others] = paths
    if (window) {
      const list = this.get(path)
      const keys = paths.flatMap(([key]) => key ?? [])
      const seen = first.length === 0 ? window.read(list) : window.follow(list, keys)
      if (seen !== undefined) this.push('d', path, seen, tag)
    } else if (others.length === 0) {
      const place = [...path, ...first]
      this.push('d', place, this.get(place))
    } else {
      const named = paths.map(below => [below.join('/'), this.get([...path, ...below])])
      this.push('m', path, Object.fromEntries(named))
    }
  }

  private push(action: 'd' | 'm', path: Path, value: unknown, tag?: unknown) {
    this.send({t: 'd', d: {a: action, b: {p: path.join('/'), d: value, t: tag}}})
  }

  private get(path: Path) {
    return this.services.database.get(path)
  }

  private mayRead(path: Path, query: Query) {
    return this.services.isAllowed('read', path, this.person, undefined, query)
  }

  private mayWrite(changes: readonly Change[]) {
    const refused = changes.filter(
      ([path, value]) => !this.services.isAllowed('write', path, this.person, value),
    )
    const who = this.person?.userId ?? 'nobody signed in'
    for (const [path] of refused) {
      this.services.print(`Refused write: ${who}, ${path.join('/')}`)
    }
    return refused.length === 0
  }

  private send(message: unknown) {
    this.socket.send(JSON.stringify(message))
  }
}
