import {FunctionError} from '../../FunctionError.ts'
import {requireNotBanned} from '../../invites/joinRules.ts'
import {readGroup} from '../../records/groups.ts'
import {isAdmitted} from '../../records/admission.ts'
import {isLeader, readPermissions} from '../../records/membership.ts'
import {readId, requirePerson} from '../callable.ts'
import type {Call, Payload} from '../callable.ts'

/** Returns the group in the payload. For data that everybody can see, including banned users. */
export function requireExistingGroup(payload: Payload, call: Call) {
  const groupId = readId(payload, 'communityId')
  const profile = readGroup(call.world.database, groupId)
  if (!profile) throw new FunctionError('not-found', 'There is no such group')
  return {groupId, profile}
}

/** Returns the group in the payload, unless the caller is banned from it. */
export function requireGroup(payload: Payload, call: Call) {
  const {groupId, profile} = requireExistingGroup(payload, call)
  if (call.person) requireNotBanned(call, groupId, call.person.userId)
  return {groupId, profile}
}

export function requireLeader(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {groupId} = requireGroup(payload, call)
  if (!isLeader(call.world.database, groupId, person)) {
    throw new FunctionError('permission-denied', 'Only for leaders of the group')
  }
  return {groupId, person}
}

/** Requires a member with access to the group's content. */
export function requireMember(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {groupId} = requireGroup(payload, call)
  const {database} = call.world
  if (!isAdmitted(database, groupId, person.userId) && !isLeader(database, groupId, person)) {
    throw new FunctionError('permission-denied', 'Only for members of the group')
  }
  return {groupId, person}
}

/** Requires a permission that groups can limit to certain roles. */
export function requirePermission(payload: Payload, call: Call, right: 'topicsCreate') {
  const {groupId, person} = requireMember(payload, call)
  const {database} = call.world
  const isPermitted = readPermissions(database, groupId, person.userId)[right] === true
  if (!isPermitted && !isLeader(database, groupId, person)) {
    throw new FunctionError('permission-denied', 'The user’s roles don’t permit this')
  }
  return {groupId, person}
}
