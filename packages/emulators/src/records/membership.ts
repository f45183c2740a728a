import type {
  CommunityMemberRecord,
  MemberMetrics,
} from '../../../components/src/model/groups/communityRecords.ts'
import {restrictablePermissions} from '../../../components/src/model/roles/permissionLists.ts'
import type * as app from '../../../components/src/model/roles/roleRecords.ts'
import type {Database, Stored} from '../database/Database.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {BilingualText} from './readerLanguage.ts'

export type MemberRecord = Stored<CommunityMemberRecord>

export type RoleRecord = Stored<app.RoleRecord> & {
  communityId: string
  createdAt: number
  name: string
  order: number
  roleType: 'admin' | 'custom'
  updatedAt: number
}

/** The admin role has this name in the founder's language. Leaders can't change it. */
export const adminRoleName: BilingualText = ['Admin', '管理者']

/** Admins of a new group have every permission except for inviting, which they can add themselves. */
export const firstAdminPermissions: Readonly<Record<string, boolean>> = {
  admin: true,
  ...Object.fromEntries(
    restrictablePermissions.filter(key => key !== 'invitesCreate').map(key => [key, true]),
  ),
}

export const findMember = (database: Database, groupId: string, userId: string) =>
  database.read<MemberRecord>(`communityMembers/${groupId}/${userId}`)

/** The ids of a group's leaders. Those who haven't opened the group for a month come last. */
export const listLeaders = (database: Database, groupId: string) =>
  Object.entries(database.read<Record<string, MemberRecord>>(`communityMembers/${groupId}`) ?? {})
    .filter(([, {isLead}]) => isLead)
    .toSorted(([, one], [, other]) => Number(one.hidden ?? false) - Number(other.hidden ?? false))
    .map(([userId]) => userId)

/** Attendance counts of a member. Stored separately, because all members can read member records. */
export const readMetrics = (database: Database, groupId: string, userId: string) =>
  database.read<MemberMetrics>(`communityMemberMetrics/${groupId}/${userId}`) ?? {}

/** A member's record is in the list of all members, and in either the active or the hidden list. */
export const findMemberPaths = (database: Database, groupId: string, userId: string) =>
  ['communityMembers', 'communityActiveMembers', 'communityHiddenMembers']
    .map(list => `${list}/${groupId}/${userId}`)
    .filter(path => database.read(path) !== null)

export const readRoles = (database: Database, groupId: string) =>
  Object.values(
    database.read<Record<string, RoleRecord>>(`communityRoles/${groupId}`) ?? {},
  ).toSorted((left, right) => left.order - right.order)

export const readRoleMemberIds = (database: Database, groupId: string, roleId: string) =>
  Object.keys(
    database.read<Record<string, true>>(`communityRoleMembers/${groupId}/${roleId}`) ?? {},
  )

/** Faster than searching `readRoleMemberIds`, which lists all members with the role. */
export const hasRole = (database: Database, groupId: string, roleId: string, userId: string) =>
  database.read(`communityRoleMembers/${groupId}/${roleId}/${userId}`) !== null

/**
 * Returns a member's permissions: those of their roles, and those that no role restricts. Admins have
 * all permissions.
 */
export function readPermissions(
  database: Database,
  groupId: string,
  userId: string,
): app.RolePermissions {
  const member = findMember(database, groupId, userId)
  if (!member) return {}
  const roles = readRoles(database, groupId)
  const granted = new Set<string>(
    restrictablePermissions.filter(key => !roles.some(({permissions}) => permissions?.[key])),
  )
  for (const {id, permissions = {}} of roles) {
    if (!hasRole(database, groupId, id, userId)) continue
    for (const [key, isGranted] of Object.entries(permissions)) if (isGranted) granted.add(key)
  }
  if (member.isLead) granted.add('admin')
  return Object.fromEntries(Array.from(granted, key => [key, true]))
}

/** Whether the user is a group rep, who answers questions of people interested in joining. */
export const isRep = (database: Database, groupId: string, userId: string) =>
  findMember(database, groupId, userId)?.ambassadorStatus === 'active'

/** Banned users can't join or ask to join. */
export const isBanned = (database: Database, groupId: string, userId: string) =>
  database.read(`communityBans/${groupId}/${userId}`) !== null

/** Timestamps of removals, by role. The key "membership" means removal from the group. */
export type TakenRights = Record<string, number>

const takenPath = (groupId: string, userId: string) => `takenRights/${groupId}/${userId}`

/** Returns the change that records that a leader removed a user from the group, or from the given role. */
export const buildRemovalRecord = (groupId: string, userId: string, roleId = 'membership') => ({
  [`${takenPath(groupId, userId)}/${roleId}`]: Date.now(),
})

/**
 * Whether the membership or role was taken away after the given time. Invitations from before then no
 * longer grant it.
 */
export const wasRemovedSince = (
  database: Database,
  time: number,
  {groupId, roleId = '', userId}: {groupId: string; roleId?: string; userId: string},
) => {
  const removals = database.read<TakenRights>(takenPath(groupId, userId)) ?? {}
  return [removals.membership, removals[roleId]].some(since => since !== undefined && since >= time)
}

/** Updates a member's record in all lists that contain it. */
export const changeMember = (
  database: Database,
  groupId: string,
  userId: string,
  fields: Record<string, unknown>,
) =>
  database.write(
    Object.fromEntries(
      findMemberPaths(database, groupId, userId).flatMap(path =>
        Object.entries({...fields, updatedAt: Date.now()}).map(([field, value]) => [
          `${path}/${field}`,
          value,
        ]),
      ),
    ),
  )

/** Whether the user is an admin of the group or of the whole product. */
export const isLeader = (database: Database, groupId: string, person: Person | null) =>
  person !== null &&
  (person.claims.admin === true || readPermissions(database, groupId, person.userId).admin === true)

/** Secret roles are visible to leaders only, not even to their holders. */
export function readShownRoles(database: Database, groupId: string, person: Person | null) {
  const roles = readRoles(database, groupId)
  return isLeader(database, groupId, person) ? roles : roles.filter(({secret}) => !secret)
}
