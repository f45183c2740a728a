import type {CommunityMemberChanges} from '../../../../components/src/model/groups/communityRecords.ts'
import {conflictError, mergeIntoRecord} from '../../threeWayMerge.ts'
import {isRecord, isText} from '../../checks.ts'
import {HOUR} from '../../durations.ts'
import {FunctionError} from '../../FunctionError.ts'
import {banMember} from '../../leaving/banMember.ts'
import {hasBlocked} from '../../records/blocks.ts'
import {isAdmitted} from '../../records/admission.ts'
import {setRepStatus} from '../../records/groupMembers.ts'
import {
  changeMember,
  findMember,
  hasRole,
  isLeader,
  wasRemovedSince,
  readRoleMemberIds,
  readRoles,
  readShownRoles,
} from '../../records/membership.ts'
import type {RoleRecord} from '../../records/membership.ts'
import {findEmailForLeaders} from '../../records/privateAnswers.ts'
import {canContact} from '../../records/contactRights.ts'
import {
  readId,
  readIds,
  readNumber,
  readText,
  rejectUnknownFields,
  requirePerson,
} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireGroup, requireLeader} from '../groups/requireGroup.ts'
import {requireRoles} from '../groups/requireRoles.ts'
import {setRoleMembers} from '../groups/roleFunctions.ts'

const maxTitleLength = 40

const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** Reads the month and year in which the user joined the group, as they entered them. */
function readMemberSince(payload: Payload) {
  const fields: Record<string, unknown> = {}
  const {memberSinceMonth: month, memberSinceYear: year} = payload
  if (month !== undefined) fields.memberSinceMonth = month
  if (year !== undefined) fields.memberSinceYear = year
  const isMonth = isText(month) && months.includes(month)
  // The year in the easternmost time zone, where it changes first.
  const thisYear = new Date(Date.now() + 14 * HOUR).getUTCFullYear()
  const isYear = Number.isInteger(year) && Number(year) <= thisYear
  if ((month !== undefined && !isMonth) || (year !== undefined && !isYear)) {
    throw new FunctionError('invalid-argument', 'The month or year is invalid')
  }
  return fields
}

/** Returns the ids of a member's roles that the caller can see. */
function listRolesOf(payload: Payload, call: Call, userId: string) {
  const person = requirePerson(call)
  const {groupId} = requireGroup(payload, call)
  const {database} = call.world
  const mayKnowRoles =
    userId === person.userId ||
    isLeader(database, groupId, person) ||
    isAdmitted(database, groupId, person.userId)
  return readShownRoles(database, groupId, person)
    .filter(({id}) => mayKnowRoles && hasRole(database, groupId, id, userId))
    .map(({id}) => id)
}

function readEmailForLeader(payload: Payload, call: Call, userId: string) {
  const {groupId} = requireGroup(payload, call)
  const mayRead = isLeader(call.world.database, groupId, requirePerson(call))
  return mayRead ? findEmailForLeaders(call.world, groupId, userId) : undefined
}

export const memberFetchTypes = {
  userProfileDetails: (payload, call) => {
    const {userId} = requirePerson(call)
    const otherId = readId(payload, 'userId')
    const {database} = call.world
    const isInGroup = readText(payload, 'communityId') !== ''
    return {
      blocked: hasBlocked(database, userId, otherId),
      canSendMessage: canContact(database, userId, otherId),
      email: isInGroup ? readEmailForLeader(payload, call, otherId) : undefined,
      // Profiles are also opened from conversations that belong to no group.
      roleIds: isInGroup ? listRolesOf(payload, call, otherId) : [],
      rolesReadAt: Date.now(),
    }
  },
} satisfies Callables

/** A leader nominates a group rep and the nominee accepts. Both of them can end it. */
function readRepStatus(
  payload: Payload,
  call: Call,
  {groupId, isOneself, mayLead, userId}: Change,
) {
  const status = payload.ambassadorStatus
  const currentStatus = findMember(call.world.database, groupId, userId)?.ambassadorStatus
  if (status === null && (isOneself || mayLead)) return null
  if (status === 'active' && isOneself && currentStatus) return 'active'
  if (status === 'pending' && mayLead) return currentStatus ?? 'pending'
  throw new FunctionError('permission-denied', 'The group rep status can’t be changed like this')
}

type Change = {groupId: string; isOneself: boolean; mayLead: boolean; userId: string}

function changeRoles(payload: Payload, call: Call, {groupId, userId}: Change) {
  const added = readIds(payload, 'addedRoleIds')
  const removed = readIds(payload, 'removedRoleIds')
  const {database} = call.world
  const roles = readRoles(database, groupId)
  requireRoles(roles, added)
  // Conflict: another leader has removed the role since the caller loaded the member.
  const readAt = isRecord(call.baseValues) ? readNumber(call.baseValues, 'rolesReadAt') : 0
  const isTaken = (roleId: string) =>
    !hasRole(database, groupId, roleId, userId) &&
    wasRemovedSince(database, readAt, {groupId, roleId, userId})
  if (readAt > 0 && added.some(isTaken)) throw conflictError()
  // Starts with the admin role: if removing it fails, nothing has changed yet. Adds roles before it removes
  // others, so that members keep their places at events for either role.
  const rank = ({id, roleType}: RoleRecord) =>
    roleType === 'admin' ? 0 : added.includes(id) ? 1 : 2
  for (const role of roles.toSorted((left, right) => rank(left) - rank(right))) {
    if (!added.includes(role.id) && !removed.includes(role.id)) continue
    const others = readRoleMemberIds(database, groupId, role.id).filter(id => id !== userId)
    setRoleMembers(call, groupId, role, added.includes(role.id) ? [...others, userId] : others)
  }
}

/** Fields that only leaders can change, and ones that members can change for themselves. */
const memberFields: Readonly<
  Record<keyof Omit<CommunityMemberChanges, 'asRead'>, 'leader' | 'oneself'>
> = {
  addedRoleIds: 'leader',
  ambassadorStatus: 'oneself',
  communityId: 'oneself',
  memberSinceMonth: 'oneself',
  memberSinceYear: 'oneself',
  memberUserId: 'oneself',
  removedRoleIds: 'leader',
  title: 'leader',
  type: 'oneself',
}

export const memberUpdateTypes = {
  communityMember: (request, call) => {
    const person = requirePerson(call)
    rejectUnknownFields(request, memberFields)
    const {groupId} = requireGroup(request, call)
    const {database} = call.world
    const userId = 'memberUserId' in request ? readId(request, 'memberUserId') : person.userId
    const member = findMember(database, groupId, userId)
    if (!member) throw new FunctionError('not-found', 'Not a member of the group')
    const payload = mergeIntoRecord(request, call.baseValues, member)
    const change = {
      groupId,
      isOneself: userId === person.userId,
      mayLead: isLeader(database, groupId, person),
      userId,
    }
    const isForLeaders = Object.entries(memberFields).some(
      ([field, who]) => who === 'leader' && field in payload,
    )
    if (!change.mayLead && (isForLeaders || !change.isOneself)) {
      throw new FunctionError('permission-denied', 'Only for leaders of the group')
    }
    const title = readText(payload, 'title')
    if (title.length > maxTitleLength) {
      throw new FunctionError(
        'invalid-argument',
        `A title has ${maxTitleLength} characters at most`,
      )
    }
    const memberSince = readMemberSince(payload)
    const changesStatus = 'ambassadorStatus' in payload
    const repStatus = changesStatus ? readRepStatus(payload, call, change) : null

    changeRoles(payload, call, change)
    if (changesStatus) setRepStatus(database, groupId, userId, repStatus)
    const fields = {...memberSince, ...('title' in payload && {title: title || null})}
    if (Object.keys(fields).length > 0) changeMember(database, groupId, userId, fields)
    return null
  },
} satisfies Callables

export const memberBanFunctions = {
  'members-banMember': (payload, call) => {
    const {groupId, person} = requireLeader(payload, call)
    const userId = readId(payload, 'memberId')
    if (userId === person.userId) {
      throw new FunctionError('failed-precondition', 'Users can’t ban themselves')
    }
    banMember(call.world, groupId, userId)
    return null
  },
} satisfies Callables
