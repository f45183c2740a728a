import {isText} from '../checks.ts'
import {isValidKey} from '../database/values.ts'
import {FunctionError} from '../FunctionError.ts'
import type {LimitName} from '../limits.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {World} from '../World.ts'

export type Payload = Readonly<Record<string, unknown>>

export type Call = {
  /** IP address of the caller */
  address?: string
  /** app version, code version, language and so on, which the app sends with every call */
  app: Payload
  /** `asRead` in the payload: the values that the user's edit started from; see `mergeIntoRecord` */
  baseValues?: unknown
  /** name of the callable, with the record type if it has one: "api-create:poll" */
  name: string
  person: Person | null
  world: World
}

export type Callable = (payload: Payload, call: Call) => unknown
export type Callables = Readonly<Record<string, Callable>>

export const readText = (payload: Payload, field: string) => {
  const value = payload[field]
  return typeof value === 'string' ? value : ''
}

export const readNumber = (payload: Payload, field: string) => {
  const value = payload[field]
  return typeof value === 'number' && Number.isFinite(value) ? value : 0
}

export const readTexts = (payload: Payload, field: string) => {
  const texts = payload[field]
  return Array.isArray(texts) ? texts.filter(isText) : []
}

/** Excludes names of Object's built-in properties, which would pass as existing records. */
const isId = (id: string) => isValidKey(id) && !(id in Object.prototype)

/** Reads an id that becomes part of a database path. */
export function readId(payload: Payload, field: string) {
  const id = readText(payload, field)
  if (!isId(id)) throw new FunctionError('invalid-argument', `${field} is missing or invalid`)
  return id
}

export const readIds = (payload: Payload, field: string) => readTexts(payload, field).filter(isId)

/** Rejects fields that the callable doesn't support. Ignoring them would look as if they were saved. */
export function rejectUnknownFields(fields: Payload, supported: Readonly<Record<string, unknown>>) {
  const unknown = Object.keys(fields).find(field => !Object.hasOwn(supported, field))
  if (unknown) throw new FunctionError('invalid-argument', `"${unknown}" can't be changed`)
}

/** Returns the signed-in user. Anonymous accounts count as signed out. */
export function requirePerson({person}: Call): Person {
  if (!person || person.isAnonymous) throw new FunctionError('unauthenticated', 'Sign in first')
  return person
}

/** Anonymous callers are counted by IP address, because anybody can create many anonymous accounts. */
const rateLimitKeyOf = ({address = '', person}: Call) =>
  person && !person.isAnonymous ? person.userId : address

/** The app uses the reason to tell users when they can try again. */
export const createRateLimitError = (reason: 'often-today' | 'too-fast' = 'often-today') =>
  new FunctionError('resource-exhausted', 'The rate limit is exceeded', {reason})

/** Counts a call towards its rate limit, which applies to the caller unless `key` is given. */
export function enforceLimit(
  call: Call,
  name: LimitName,
  {amount, key = rateLimitKeyOf(call)}: {amount?: number; key?: string} = {},
) {
  if (!call.world.rateLimiter.consume(name, key, amount)) throw createRateLimitError()
}
