import {permissionLists} from '../../../../components/src/model/roles/permissionLists.ts'
import {readAllEvents, readAnswer} from '../../events/eventRecords.ts'
import {notifyOfOpenCollabRequests} from '../../events/notifyOfEvent.ts'
import {conflictError, mergeIntoRecord} from '../../threeWayMerge.ts'
import {isRecord} from '../../checks.ts'
import {FunctionError} from '../../FunctionError.ts'
import {newId} from '../../ids.ts'
import {removeRoleInvites} from '../../invites/inviteRecords.ts'
import {removeRequestsToGroup} from '../../notifications/inbox.ts'
import {notifyOfOpenRequests} from '../../notifications/notifyOfMembers.ts'
import {setLeader} from '../../records/groupMembers.ts'
import {
  findMember,
  buildRemovalRecord,
  readRoleMemberIds,
  readRoles,
} from '../../records/membership.ts'
import type {RoleRecord} from '../../records/membership.ts'
import {readId, readIds, readNumber, readText} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {createOnceOrAmend} from '../idempotency.ts'
import {requireLeader} from './requireGroup.ts'
import {requireRoles} from './requireRoles.ts'

const isGranted = ({permissions}: RoleRecord, permission: string) =>
  Object.entries(permissions ?? {}).some(([key, isOn]) => key === permission && isOn)

const isSameList = (one: string[], other: string[]) =>
  new Set(one).symmetricDifference(new Set(other)).size === 0

/**
 * A permission without a role applies to all members. If one leader has removed all roles while another
 * has changed the list, merging would produce a result that neither chose, so this is a conflict.
 */
function mergePermissionLists(payload: Payload, baseValues: unknown, roles: RoleRecord[]) {
  const lists = Object.entries(permissionLists)
  const newLists = Object.fromEntries(lists.map(([, list]) => [list, readIds(payload, list)]))
  if (!isRecord(baseValues)) return newLists
  const current = Object.fromEntries(
    lists.map(([permission, list]) => [
      list,
      roles.filter(role => isGranted(role, permission)).map(({id}) => id),
    ]),
  )
  const merged = mergeIntoRecord(newLists, baseValues, current)
  for (const [, list] of lists) {
    const read = readIds(baseValues, list)
    const [ours = [], theirs = []] = [newLists[list], current[list]]
    const haveBothChanged =
      !isSameList(read, ours) && !isSameList(read, theirs) && !isSameList(ours, theirs)
    const appliesToAllMembers = [ours, theirs, merged[list]].some(ids => ids?.length === 0)
    if (haveBothChanged && appliesToAllMembers) throw conflictError()
  }
  return merged
}

function findRole(payload: Payload, {world: {database}}: Call) {
  const roleId = readId(payload, 'roleId')
  const groups = database.read<Record<string, Record<string, RoleRecord>>>('communityRoles') ?? {}
  const communityId = Object.keys(groups).find(groupId => groups[groupId]?.[roleId])
  return {communityId, role: communityId && groups[communityId]?.[roleId]}
}

/** The payload contains only the role's id. The caller has to lead its group. */
function requireRole(payload: Payload, call: Call) {
  const {communityId, role} = findRole(payload, call)
  if (!role) throw new FunctionError('not-found', 'There is no such role')
  return {groupId: requireLeader({communityId}, call).groupId, role}
}

export function setRoleMembers({world}: Call, groupId: string, role: RoleRecord, ids: string[]) {
  const {database} = world
  const userIds = ids.filter(userId => findMember(database, groupId, userId))
  const formerIds = readRoleMemberIds(database, groupId, role.id)
  const removedIds = formerIds.filter(userId => !userIds.includes(userId))
  const removals = Object.assign(
    {},
    ...removedIds.map(userId => buildRemovalRecord(groupId, userId, role.id)),
  )
  if (role.roleType === 'admin') {
    if (userIds.length === 0) {
      const reason = {reason: 'last-admin'}
      throw new FunctionError('failed-precondition', 'The group needs at least one admin', reason)
    }
    const changed = new Set(formerIds).symmetricDifference(new Set(userIds))
    for (const userId of changed) setLeader(database, groupId, userId, userIds.includes(userId))
    database.write(removals)
    for (const userId of removedIds) removeRequestsToGroup(database, groupId, userId)
    for (const userId of userIds.filter(id => !formerIds.includes(id))) {
      notifyOfOpenCollabRequests(world, groupId, userId, {isInboxOnly: true})
      notifyOfOpenRequests(world, groupId, userId)
    }
    return
  }
  database.write({
    ...removals,
    [`communityRoleMembers/${groupId}/${role.id}`]: Object.fromEntries(
      userIds.map(userId => [userId, true]),
    ),
  })
}

const readFields = (payload: Payload) => ({
  benefits: {eventDiscountPercent: Math.min(1, Math.max(0, readNumber(payload, 'eventDiscount')))},
  description: readText(payload, 'description'),
  icon: readText(payload, 'icon'),
  name: readText(payload, 'name').trim(),
  secret: payload.secret === true,
  updatedAt: Date.now(),
})

export const roleCreateTypes = {
  role: (request, call) => {
    const {groupId} = requireLeader(request, call)
    const {database} = call.world
    // Trims the name like the stored one, because a retry compares the two.
    const payload = {...request, name: readText(request, 'name').trim()}
    const fields = readFields(payload)
    if (fields.name === '') throw new FunctionError('invalid-argument', 'A role needs a name')
    const create = () => {
      const role: RoleRecord = {
        ...fields,
        communityId: groupId,
        createdAt: fields.updatedAt,
        id: newId(),
        order: (readRoles(database, groupId).at(-1)?.order ?? 0) + 1,
        roleType: 'custom',
      }
      database.write({[`communityRoles/${groupId}/${role.id}`]: role})
      setRoleMembers(call, groupId, role, readIds(payload, 'userIds'))
      return role.id
    }
    return createOnceOrAmend(payload, call, {
      amend: (roleId, baseValues) =>
        void roleUpdateTypes.role?.({...payload, roleId}, {...call, baseValues}),
      run: create,
    })
  },
} satisfies Callables

export const roleUpdateTypes = {
  role: (payload, call) => {
    const {groupId, role} = requireRole(payload, call)
    const {database} = call.world
    const {benefits: currentBenefits, description, icon: knownIcon, name: knownName, secret} = role
    const changes = mergeIntoRecord(payload, call.baseValues, {
      description,
      eventDiscount: currentBenefits?.eventDiscountPercent,
      icon: knownIcon,
      name: knownName,
      secret,
      userIds: readRoleMemberIds(database, groupId, role.id),
    })
    const {icon, name, ...fields} = readFields(changes)
    if (role.roleType !== 'admin' && name === '') {
      throw new FunctionError('invalid-argument', 'A role needs a name')
    }
    if ('userIds' in changes) setRoleMembers(call, groupId, role, readIds(changes, 'userIds'))
    const benefits = {...currentBenefits, ...fields.benefits}
    const changed = {...fields, benefits, ...(role.roleType !== 'admin' && {icon, name})}
    database.write({
      [`communityRoles/${groupId}/${role.id}`]: {...role, ...changed},
    })
    return null
  },

  rolePermissions: (payload, call) => {
    const {groupId} = requireLeader(payload, call)
    const {database} = call.world
    const roles = readRoles(database, groupId)
    const lists = mergePermissionLists(payload, call.baseValues, roles)
    requireRoles(roles, [...new Set(Object.values(lists).flat())])
    const changes = roles.flatMap(({id}) =>
      Object.entries(permissionLists).map(([permission, list]) => [
        `communityRoles/${groupId}/${id}/permissions/${permission}`,
        lists[list]?.includes(id) || null,
      ]),
    )
    database.write(Object.fromEntries(changes))
    return null
  },
} satisfies Callables

export const roleRemoveTypes = {
  role: (payload, call) => {
    // A repeated call after a lost response.
    if (!findRole(payload, call).role) return null
    const {groupId, role} = requireRole(payload, call)
    if (role.roleType === 'admin') {
      throw new FunctionError('failed-precondition', 'The admin role can’t be deleted')
    }
    const {database} = call.world
    // Events that are limited to this role stay hidden until their hosts choose another one.
    const events = readAllEvents(database).filter(({event}) => event.roleIds?.[role.id])
    // Attendees keep their access, as if they had been invited individually.
    const places = readRoleMemberIds(database, groupId, role.id).flatMap(userId =>
      events
        .filter(({eventId}) => readAnswer(database, eventId, userId))
        .map(({eventId}) => [`eventAttendance/v2/${eventId}/${userId}/wasInvited`, true]),
    )
    database.write({
      ...Object.fromEntries(places),
      ...Object.fromEntries(
        events.map(({eventId}) => [`events/v2/${eventId}/roleIds/${role.id}`, false]),
      ),
      [`communityRoleMembers/${groupId}/${role.id}`]: null,
      [`communityRoles/${groupId}/${role.id}`]: null,
    })
    return null
  },

  /** Deletes all links that grant the role. Users who already have it keep it. */
  roleInvites: (payload, call) => {
    const {groupId, role} = requireRole(payload, call)
    removeRoleInvites(call.world.database, groupId, role.id)
    return null
  },

  roleMember: (payload, call) => {
    const {groupId, role} = requireRole(payload, call)
    const userId = readId(payload, 'userId')
    const rest = readRoleMemberIds(call.world.database, groupId, role.id)
    setRoleMembers(
      call,
      groupId,
      role,
      rest.filter(id => id !== userId),
    )
    return null
  },
} satisfies Callables
