import type {Changes, Database} from '../database/Database.ts'
import {hasRole, readRoleMemberIds} from './membership.ts'
import {hasSettings} from './people.ts'

/** Lists the users who get or lose a role, or have one that changes. */
function listAffectedUsers(database: Database, [path, value]: Changes[number]) {
  const [area, groupId, roleId, userId] = path
  if (!groupId || !roleId) return []
  if (area === 'communityRoles') return readRoleMemberIds(database, groupId, roleId)
  if (area !== 'communityRoleMembers') return []
  if (userId) return hasRole(database, groupId, roleId, userId) === Boolean(value) ? [] : [userId]
  const formerIds = new Set(readRoleMemberIds(database, groupId, roleId))
  return [...formerIds.symmetricDifference(new Set(Object.keys(Object(value))))]
}

/**
 * Before-write hook: updates `rolesChangedAt`, so that devices reload permissions and benefits. It is in the
 * settings of the users with the role, and also in the group's record if the role itself changes, because
 * restricting a permission affects all members.
 */
export function markChangedRoles(database: Database, changes: Changes) {
  const userIds = changes.flatMap(change => listAffectedUsers(database, change))
  const groupIds = changes.flatMap(([[area, groupId]]) =>
    area === 'communityRoles' && groupId ? groupId : [],
  )
  const paths = [
    ...userIds.filter(id => hasSettings(database, id)).map(id => `userSettings/${id}`),
    ...groupIds.map(id => `communities/${id}`),
  ]
  const now = Date.now()
  return Object.fromEntries(paths.map(path => [`${path}/rolesChangedAt`, now]))
}
