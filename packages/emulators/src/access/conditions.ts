import {isRecord, isText} from '../checks.ts'
import type {Query} from '../database/queries.ts'
import {isAdmitted, isGreeter} from '../records/admission.ts'
import {findMember, isBanned, isLeader} from '../records/membership.ts'
import {isGroupInactive} from '../records/inactiveGroups.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {World} from '../World.ts'

export type AccessRequest = {
  /** what the other "$" parts of the pattern stand for, by name */
  ids: Readonly<Record<string, string>>
  /** what "$group" and "$user" stand for */
  group: string
  user: string
  person: Person | null
  /** which part of a list is asked for; nothing for all of it */
  query: Query
  /** what would stand at the rule's place after the write */
  value: unknown
  world: World
}
export type Condition = (request: AccessRequest) => boolean

/** A right to a path is a right to all below it. */
export type AccessRule = readonly [path: string, mayRead: Condition, mayWrite: Condition]

export const anyone: Condition = () => true
export const nobody: Condition = () => false
export const signedIn: Condition = ({person}) => person !== null && !person.isAnonymous
export const self: Condition = ({person, user}) => person?.userId === user
export const leader: Condition = ({group, person, world}) => isLeader(world.database, group, person)
/** Those who help newcomers in also answer their requests. */
export const greeter: Condition = ({group, person, world}) =>
  isGreeter(world.database, group, person)
export const member: Condition = request =>
  leader(request) ||
  (request.person !== null &&
    isAdmitted(request.world.database, request.group, request.person.userId))
/** Also before they have paid or signed: for what is their own. */
export const anyMember: Condition = ({group, person, world}) =>
  person !== null && findMember(world.database, group, person.userId) !== null
/** Whoever was banned from a group asks nothing of it, nor anybody of one where nobody is left. */
export const welcome: Condition = ({group, person, world}) =>
  person !== null &&
  !isBanned(world.database, group, person.userId) &&
  !isGroupInactive(world.database, group)

export const either =
  (...choices: Condition[]): Condition =>
  request =>
    choices.some(choice => choice(request))
export const both =
  (...needs: Condition[]): Condition =>
  request =>
    needs.every(need => need(request))

export const clearing: Condition = ({value}) => value === null
export const written =
  (isValid: (value: unknown) => boolean): Condition =>
  ({value}) =>
    isValid(value)
export const isServerTime = (value: unknown) => isRecord(value) && value['.sv'] === 'timestamp'
/** Screens draw it as it is: one record in the place of a text would close them for everybody. */
export const text = written(value => value === null || typeof value === 'string')
/**
 * Never one to come: devices ask for what is newer than the last that they have, and would hear of
 * nothing more.
 */
export const isPastTime = (value: unknown) =>
  isServerTime(value) || (typeof value === 'number' && value <= Date.now())
export const time = written(isPastTime)
/** A record of plain values: members' screens read its fields as they are. */
export const plainRecord = written(
  value =>
    value === null ||
    (isRecord(value) &&
      Object.values(value).every(child => !isRecord(child) || isServerTime(child))),
)
/** Nobody is told apart from who has left by being hidden. */
export const ofShownMember: Condition = ({group, user, world}) => {
  const known = findMember(world.database, group, user)
  return known !== null && !known.hidden
}
/** A group's short link must have been reserved for it, through its callable. */
export const reservedLink: Condition = ({group, value, world}) =>
  value === '' || (isText(value) && world.database.read(`vanityUrls/${value}`) === group)
