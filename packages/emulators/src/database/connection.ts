import type {WebSocket} from 'ws'
import {baseValuesPath, readRequestId} from '../threeWayMerge.ts'
import {isRecord} from '../checks.ts'
import {parseJson} from '../json.ts'
import {NotPersistedError} from '../persistence/Journal.ts'
import type {Person} from '../signIn/Accounts.ts'
import {validateFields} from '../validateFields.ts'
import type {ChangedPaths} from './ChangedPaths.ts'
import {startsWith, toPath} from './Database.ts'
import type {Database, Path} from './Database.ts'
import {LiveWindow} from './LiveWindow.ts'
import {readQuery, selectWindow} from './queries.ts'
import type {Query} from './queries.ts'
import {hashValue, InvalidValueError, toStored, unwrap} from './values.ts'

type Operation = 'read' | 'write'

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
  /** Whether the session of the token has ended. */
  isSignedOut: (person: Person) => boolean
  /** Runs `write`, which returns whether it succeeded, unless the user has already written with this id. */
  runOnce: (person: Person | null, requestId: string | undefined, write: () => boolean) => void
  /** Sends all pending changes to the clients now. */
  publishAll: () => void
}

type Listener = {path: Path; query: Query; tag: unknown; window: LiveWindow | null}
type Change = readonly [Path, unknown]
type Body = Record<string, unknown>
type Answer = {s: string; d: unknown}

const isSignIn = (action: string) => ['auth', 'gauth', 'unauth'].includes(action)

const ok: Answer = {s: 'ok', d: ''}
const denied: Answer = {s: 'permission_denied', d: 'Permission denied'}

/** The Firebase Realtime Database has the same limit. */
export const maxMessageLength = 16 * 1024 * 1024

/** Limits the `onDisconnect` writes per client, because other requests wait while they are written. */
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
    // Validated with its parents: a write below a text field would replace the text by an object.
    if (value !== null)
      validateFields(
        path.reduceRight((part, key) => ({[key]: part}), value),
        '',
      )
  }
  // Access is checked per path, so an update can't contain both a path and one below it.
  const changedPaths = new Set(changes.map(([path]) => path.join('/')))
  for (const [path] of changes) {
    if (path.some((_, depth) => depth > 0 && changedPaths.has(path.slice(0, depth).join('/')))) {
      throw new InvalidValueError('An update contains a path and one below it')
    }
  }
}

/** One client's connection, with its user, its listeners and its `onDisconnect` writes. */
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

  /** Clients send long messages as a count and that many parts, and "0" to keep the connection open. */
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

  /** Returns every error as a response, because an uncaught one would end the process for all clients. */
  private respond(request: Body): Answer | null {
    try {
      const action = readText(request, 'a')
      // The client repeats unanswered requests after it has signed in again.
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
    const pending = this.atDisconnect
    this.atDisconnect = []
    try {
      for (const {changes, person} of pending) {
        // The user may have lost access since the request.
        this.person = person
        if (this.mayWrite(changes)) this.services.database.apply(changes, person?.userId)
      }
    } catch (error) {
      console.error('The onDisconnect writes of a client failed', error)
    }
  }

  /**
   * Signs the connection out when its token has expired or its session has ended, since connections can stay
   * open for days. The client then gets a new token and listens again, or finds out that it was signed out.
   */
  private expireSignIn() {
    const expiresAt = Number(this.person?.claims.exp) * 1000
    const isSignedOut = this.person !== null && this.services.isSignedOut(this.person)
    if (!isSignedOut && !(expiresAt < Date.now())) return false
    this.person = null
    this.listeners.clear()
    this.send({t: 'd', d: {a: 'ac', b: {s: 'expired_token', d: 'The ID token has expired'}}})
    return true
  }

  /** Sends changes to the client's listeners, in the order of the writes. */
  publish(changed: ChangedPaths) {
    if (this.expireSignIn()) return
    const affected = [...this.listeners.values()].flatMap(listener => {
      const found = changed.find(listener.path)
      return found ? [{...found, listener}] : []
    })
    affected.sort((one, other) => one.changedIn - other.changedIn)
    for (const {listener, paths} of affected) this.pushChanges(listener, paths)
  }

  /** Cancels the listeners that the user no longer has access to. */
  recheckAccess() {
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
        this.recheckAccess()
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
        const count = this.atDisconnect.reduce((sum, pending) => sum + pending.changes.length, 0)
        if (count + changes.length > maxDisconnectWrites) {
          throw new InvalidValueError('Too many onDisconnect writes')
        }
        // Validated now, because an error after the disconnect couldn't be reported to the client.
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
    this.recheckAccess()
    return {s: 'ok', d: {auth: {uid: this.person.userId}}}
  }

  private listen(body: Body): Answer {
    const path = readPath(body)
    const query = readQuery(body.q)
    if (!this.mayRead(path, query)) return denied
    // A filter also applies without a tag, because access may depend on it.
    const isUnfiltered = body.t === undefined && Object.keys(query).every(part => part === 'i')
    const window = isUnfiltered ? null : new LiveWindow(query)
    const listener = {path, query, tag: body.t, window}
    this.listeners.set(listenerKey(path, body.q), listener)
    this.pushChanges(listener, [[]])
    return ok
  }

  private write(action: 'm' | 'p', body: Body): Answer {
    const {others, requestId} = readRequestId(this.toChanges(action === 'm', body))
    // Succeeds without writing again if the client repeats a write whose response was lost.
    let answer = ok
    this.services.runOnce(this.person, requestId, () => {
      answer = this.change(others, body.h)
      return answer === ok
    })
    // Sent before the response, because the client then drops its local value and shows the server's.
    this.services.publishAll()
    return answer
  }

  private change(requested: readonly Change[], hash: unknown): Answer {
    if (!this.mayWrite(requested)) return denied
    const changes = requested.filter(([[area]]) => area !== baseValuesPath)
    checkChanges(changes)
    if (typeof hash === 'string' && changes[0]) {
      if (hashValue(this.get(changes[0][0])) !== hash) return {s: 'datastale', d: ''}
    }
    this.services.database.apply(changes, this.person?.userId)
    return ok
  }

  private toChanges(isUpdate: boolean, body: Body): Change[] {
    const path = readPath(body)
    if (isUpdate && !isRecord(body.d)) throw new InvalidValueError('An update needs an object')
    const changes: Change[] = isUpdate
      ? Object.entries(body.d as Body).map(([key, value]) => [
          [...path, ...toPath(key)],
          unwrap(value),
        ])
      : [[path, unwrap(body.d)]]
    return changes
  }

  /** `paths` are relative to the listener's path; an empty one means the whole value. */
  private pushChanges({path, tag, window}: Listener, paths: readonly Path[]) {
    const [first = [], ...others] = paths
    if (window) {
      const list = this.get(path)
      const keys = paths.flatMap(([key]) => key ?? [])
      const matching = first.length === 0 ? window.read(list) : window.update(list, keys)
      if (matching !== undefined) this.push('d', path, matching, tag)
    } else if (others.length === 0) {
      const changedPath = [...path, ...first]
      this.push('d', changedPath, this.get(changedPath))
    } else {
      const values = paths.map(below => [below.join('/'), this.get([...path, ...below])])
      this.push('m', path, Object.fromEntries(values))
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
    const deniedChanges = changes.filter(
      ([path, value]) => !this.services.isAllowed('write', path, this.person, value),
    )
    const userId = this.person?.userId ?? 'not signed in'
    for (const [path] of deniedChanges) {
      this.services.print(`Refused write: ${userId}, ${path.join('/')}`)
    }
    return deniedChanges.length === 0
  }

  private send(message: unknown) {
    this.socket.send(JSON.stringify(message))
  }
}
