import type {
  CommunityMemberRecord,
  MemberMetrics,
} from '../../../components/src/model/groups/communityRecords.ts'
import {restrictablePermissions} from '../../../components/src/model/roles/permissionLists.ts'
import type * as app from '../../../components/src/model/roles/roleRecords.ts'
import type {Database, Stored} from '../database/Database.ts'
import type {Person} from '../signIn/Accounts.ts'

export type MemberRecord = Stored<CommunityMemberRecord>

export type RoleRecord = Stored<app.RoleRecord> & {
  communityId: string
  createdAt: number
  name: string
  order: number
  roleType: 'admin' | 'custom'
  updatedAt: number
}

/** A new group's administrators do everything but inviting themselves. */
export const firstAdminPermissions: Readonly<Record<string, boolean>> = {
  admin: true,
  ...Object.fromEntries(
    restrictablePermissions.filter(key => key !== 'invitesCreate').map(key => [key, true]),
  ),
}

export const findMember = (database: Database, groupId: string, userId: string) =>
  database.read<MemberRecord>(`communityMembers/${groupId}/${userId}`)

/** How often a member came and hosted. It stands apart from their record, which all members read. */
export const readMetrics = (database: Database, groupId: string, userId: string) =>
  database.read<MemberMetrics>(`communityMemberMetrics/${groupId}/${userId}`) ?? {}

/** Whether whoever holds the role leads the group: neither an invite nor money brings it. */
export const isAdminRole = ({permissions, roleType}: RoleRecord) =>
  roleType === 'admin' || permissions?.admin === true

/** A member's record stands in the list of all, and in that of the shown or of the hidden ones. */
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

/**
 * What a member may do: all that their roles permit, and whatever the group keeps for no role. An
 * administrator's permission includes every other.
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
    if (!readRoleMemberIds(database, groupId, id).includes(userId)) continue
    for (const [key, isGranted] of Object.entries(permissions)) if (isGranted) granted.add(key)
  }
  if (member.isLead) granted.add('admin')
  return Object.fromEntries(Array.from(granted, key => [key, true]))
}

/** Whether somebody represents a group towards those who think of joining. */
export const isRep = (database: Database, groupId: string, userId: string) =>
  findMember(database, groupId, userId)?.ambassadorStatus === 'active'

/** Whoever was banned can neither join again nor ask to. */
export const isBanned = (database: Database, groupId: string, userId: string) =>
  database.read(`communityBans/${groupId}/${userId}`) !== null

/** Since when, by role; the membership stands among them. */
export type TakenRights = Record<string, number>

const takenPath = (groupId: string, userId: string) => `takenRights/${groupId}/${userId}`

/** Notes that a leader has taken the membership from somebody, or the role that is named. */
export const recordRemoval = (groupId: string, userId: string, roleId = 'membership') => ({
  [`${takenPath(groupId, userId)}/${roleId}`]: Date.now(),
})

/** What was given before a leader took it away brings it back no more. */
export const wasRemovedSince = (
  database: Database,
  time: number,
  {groupId, roleId = '', userId}: {groupId: string; roleId?: string; userId: string},
) => {
  const taken = database.read<TakenRights>(takenPath(groupId, userId)) ?? {}
  return [taken.membership, taken[roleId]].some(since => since !== undefined && since >= time)
}

/** Writes fields in all places where a member's record stands. */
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

/** Leads a group, or is one of the product's own administrators. */
export const isLeader = (database: Database, groupId: string, person: Person | null) =>
  person !== null &&
  (person.claims.admin === true || readPermissions(database, groupId, person.userId).admin === true)

/** The roles that somebody hears of: a secret one is for those who lead, not even for its holders. */
export function readShownRoles(database: Database, groupId: string, person: Person | null) {
  const roles = readRoles(database, groupId)
  return isLeader(database, groupId, person) ? roles : roles.filter(({secret}) => !secret)
}
