import {isAdminRole} from '../../../components/src/model/roles/roleChoice.ts'
import type {Database} from '../database/Database.ts'
import {isValidKey} from '../database/values.ts'
import {FunctionError} from '../FunctionError.ts'
import type {TrialOffer} from '../payments/freeTrial.ts'
import type {GroupProfile} from '../records/groups.ts'
import {
  findMember,
  isBanned,
  readPermissions,
  readRoles,
  wasRemovedSince,
} from '../records/membership.ts'
import {isGroupInactive} from '../records/inactiveGroups.ts'
import type {Person} from '../signIn/Accounts.ts'
import {isAdmittedInviter, readInviteStart} from './inviteRecords.ts'

/** Who can join a group: applies to every way of joining, and again when a payment succeeds later. */

export type Call = {person: Person | null; world: {database: Database}}

export type Invite = {
  communityId?: string
  creationTimestamp?: number
  membership?: TrialOffer
  owner?: {userId?: string}
  roleId?: string
  type?: string
}

/**
 * Finds an invite that lets the user join a group that requires approval: a personal invite, or a role's
 * link, whose owner can still invite. Links for sharing don't count.
 */
export function findInvite(
  {inviteId}: {inviteId?: unknown},
  call: Call,
  groupId: string,
  userId: string,
): Invite | null {
  if (typeof inviteId !== 'string' || !isValidKey(inviteId)) return null
  const {database} = call.world
  const invite = database.read<Invite>(`invites/personal/${inviteId}`)
  if (invite?.communityId !== groupId || !invite.owner?.userId) return null
  if (!isAdmittedInviter(database, groupId, invite.owner.userId)) return null
  const creationTimestamp = readInviteStart(database, inviteId) ?? 0
  if (wasRemovedSince(database, creationTimestamp, {groupId, userId})) return null
  if (invite.type === 'role') return {...invite, creationTimestamp}
  const isAddressed = database.read(`userSettings/${userId}/personalInviteIds/${inviteId}`) !== null
  return invite.type === 'personal' && isAddressed ? invite : null
}

/**
 * The role that an invite grants. Only invites by admins grant roles, never admin roles, and not if the role
 * was removed from the user after the invite was created.
 */
export function findInvitedRole(
  {world: {database}}: Call,
  groupId: string,
  userId: string,
  invite: Invite | null,
) {
  const role = readRoles(database, groupId).find(({id}) => id === invite?.roleId)
  const inviterId = invite?.owner?.userId
  if (!role || !inviterId || isAdminRole(role)) return undefined
  const createdAt = invite.creationTimestamp ?? 0
  if (wasRemovedSince(database, createdAt, {groupId, roleId: role.id, userId})) return undefined
  return readPermissions(database, groupId, inviterId).admin ? role : undefined
}

export const requireNotBanned = (call: Call, groupId: string, userId: string) => {
  if (isBanned(call.world.database, groupId, userId)) {
    const reason = {reason: 'banned'}
    throw new FunctionError('permission-denied', 'This person was banned from the group', reason)
  }
}

/** Refuses inactive groups, which nobody can join or buy a plan from. */
export function requireActiveGroup({world: {database}}: Call, groupId: string) {
  if (!isGroupInactive(database, groupId)) return
  const reason = {reason: 'group-resting'}
  throw new FunctionError('failed-precondition', 'The group is inactive', reason)
}

/** Refuses users who can't join the group. Members and invited users can. */
export function requireCanJoin(
  call: Call,
  {
    groupId,
    invite,
    profile,
    userId,
  }: {groupId: string; invite: Invite | null; profile: GroupProfile; userId: string},
) {
  requireNotBanned(call, groupId, userId)
  requireActiveGroup(call, groupId)
  if (findMember(call.world.database, groupId, userId)) return
  if (call.person?.claims.sb) {
    throw new FunctionError('permission-denied', 'This account can only request to join')
  }
  if (invite) return
  if (profile.isGroupFull) throw new FunctionError('failed-precondition', 'The group is full')
  if (profile.newMemberApprovalPolicy === 'manual') {
    const reason = {reason: 'approval-required'}
    throw new FunctionError('permission-denied', 'An admin approves each new member', reason)
  }
}
