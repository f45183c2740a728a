import {isRecord, isText} from '../checks.ts'
import type {Query} from '../database/queries.ts'
import {isAdmitted, canReviewJoinRequests} from '../records/admission.ts'
import {findMember, isBanned, isLeader} from '../records/membership.ts'
import {isGroupInactive} from '../records/inactiveGroups.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {World} from '../World.ts'

export type AccessRequest = {
  /** values of the other "$" parts of the pattern, by name */
  ids: Readonly<Record<string, string>>
  /** values of "$group" and "$user" */
  group: string
  user: string
  person: Person | null
  /** filter of a list query; empty for the whole list */
  query: Query
  /** value at the rule's path after the write */
  value: unknown
  world: World
}
export type Condition = (request: AccessRequest) => boolean

/** A right to a path includes everything below it. */
export type AccessRule = readonly [path: string, mayRead: Condition, mayWrite: Condition]

export const anyone: Condition = () => true
export const nobody: Condition = () => false
export const signedIn: Condition = ({person}) => person !== null && !person.isAnonymous
export const self: Condition = ({person, user}) => person?.userId === user
export const leader: Condition = ({group, person, world}) => isLeader(world.database, group, person)
/** Leaders and group reps review join requests. */
export const joinRequestReviewer: Condition = ({group, person, world}) =>
  canReviewJoinRequests(world.database, group, person)
export const member: Condition = request =>
  leader(request) ||
  (request.person !== null &&
    isAdmitted(request.world.database, request.group, request.person.userId))
/** Includes members who haven't paid or signed yet, for their own data. */
export const anyMember: Condition = ({group, person, world}) =>
  person !== null && findMember(world.database, group, person.userId) !== null
/** Banned users can't send requests to the group, and nobody can to an inactive one. */
export const mayJoin: Condition = ({group, person, world}) =>
  person !== null &&
  !isBanned(world.database, group, person.userId) &&
  !isGroupInactive(world.database, group)

export const anyOf =
  (...choices: Condition[]): Condition =>
  request =>
    choices.some(choice => choice(request))
export const allOf =
  (...needs: Condition[]): Condition =>
  request =>
    needs.every(need => need(request))

export const isDeletion: Condition = ({value}) => value === null
export const valueMatches =
  (isValid: (value: unknown) => boolean): Condition =>
  ({value}) =>
    isValid(value)
export const isServerTimestamp = (value: unknown) => isRecord(value) && value['.sv'] === 'timestamp'
/** Screens render the value as text, and would crash on an object. */
export const isTextOrNull = valueMatches(value => value === null || typeof value === 'string')
/** Devices request records newer than their latest one, so a future timestamp would hide later records. */
export const isPastOrNow = (value: unknown) =>
  isServerTimestamp(value) || (typeof value === 'number' && value <= Date.now())
export const isPastTimestamp = valueMatches(isPastOrNow)
/** An object without nested objects, because screens render its fields directly. */
export const isFlatRecord = valueMatches(
  value =>
    value === null ||
    (isRecord(value) &&
      Object.values(value).every(child => !isRecord(child) || isServerTimestamp(child))),
)
/** Hidden members look like former ones to other members. */
export const isMemberVisible: Condition = ({group, user, world}) => {
  const memberRecord = findMember(world.database, group, user)
  return memberRecord !== null && !memberRecord.hidden
}
/** A group's short link has to be reserved by its callable first. */
export const isReservedLink: Condition = ({group, value, world}) =>
  value === '' || (isText(value) && world.database.read(`vanityUrls/${value}`) === group)
