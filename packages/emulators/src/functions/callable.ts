import {isText} from '../checks.ts'
import {isValidKey} from '../database/values.ts'
import {FunctionError} from '../FunctionError.ts'
import type {LimitName} from '../limits.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {World} from '../World.ts'

export type Payload = Readonly<Record<string, unknown>>

export type Call = {
  /** the network address that the call came from */
  address?: string
  /** app version, code version, language and so on, as the app sends them with every call */
  app: Payload
  /** what a save changes, as it stood when the person read it: see `putOntoRecord` */
  asRead?: unknown
  /** what is called, with the kind of record: "api-create:poll" */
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

/** Records are looked up by ids: what every object has would pass for one that is there. */
const isId = (id: string) => isValidKey(id) && !(id in Object.prototype)

/** An id that becomes part of a path: never empty, never more than one step of it. */
export function readId(payload: Payload, field: string) {
  const id = readText(payload, field)
  if (!isId(id)) throw new FunctionError('invalid-argument', `${field} is missing or invalid`)
  return id
}

export const readIds = (payload: Payload, field: string) => readTexts(payload, field).filter(isId)

/** A field that nobody here reads is refused: left out in silence, it would pass for stored. */
export function refuseUnknown(fields: Payload, known: Readonly<Record<string, unknown>>) {
  const unknown = Object.keys(fields).find(field => !Object.hasOwn(known, field))
  if (unknown) throw new FunctionError('invalid-argument', `"${unknown}" can't be changed`)
}

/** The signed-in person; a visitor without an account counts as signed out. */
export function requirePerson({person}: Call): Person {
  if (!person || person.isAnonymous) throw new FunctionError('unauthenticated', 'Sign in first')
  return person
}

/** By this whoever calls is counted: anybody gets any number of visitor's accounts. */
const callerOf = ({address = '', person}: Call) =>
  person && !person.isAnonymous ? person.userId : address

/** The app tells people by the reason when they may go on. */
export const askedTooOften = (reason: 'often-today' | 'too-fast' = 'often-today') =>
  new FunctionError('resource-exhausted', 'This was asked for too often', {reason})

/** Counts what is asked for towards its limit, which is the caller's or that of somebody's address. */
export function countUse(
  call: Call,
  name: LimitName,
  {amount, whom = callerOf(call)}: {amount?: number; whom?: string} = {},
) {
  if (!call.world.rateLimiter.consume(name, whom, amount)) throw askedTooOften()
}
