import type {Database} from '../database/Database.ts'
import {newId} from '../ids.ts'
import {joinGroup, setLeader} from './groupMembers.ts'
import {adminRoleName, firstAdminPermissions} from './membership.ts'
import type {RoleRecord} from './membership.ts'
import {inLanguage, readsJapanese} from './readerLanguage.ts'

export function createGroup(
  database: Database,
  {
    createdAt = Date.now(),
    groupId = newId(),
    name,
    ownerId,
    profile = {},
    settings = {},
  }: {
    createdAt?: number
    groupId?: string
    name: string
    ownerId: string
    profile?: Record<string, unknown>
    settings?: Record<string, unknown>
  },
) {
  const adminRole: RoleRecord = {
    communityId: groupId,
    createdAt,
    icon: 'shield',
    id: newId(),
    name: inLanguage(adminRoleName, readsJapanese(database, ownerId)),
    order: 0,
    permissions: firstAdminPermissions,
    roleType: 'admin',
    updatedAt: createdAt,
  }
  database.write({
    [`communities/${groupId}`]: {
      announcementThreadId: newId(),
      creationTimestamp: createdAt,
      name,
      ownerId,
      settings,
    },
    [`communityProfiles/${groupId}`]: {communityId: groupId, communityName: name, ...profile},
    [`communityRoles/${groupId}/${adminRole.id}`]: adminRole,
  })
  joinGroup(database, groupId, ownerId, {skipsOnboarding: true, joinedAt: createdAt})
  setLeader(database, groupId, ownerId)
  return groupId
}
