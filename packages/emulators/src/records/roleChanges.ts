import type {Changes, Database} from '../database/Database.ts'
import {hasRole, readRoleMemberIds} from './membership.ts'
import {hasSettings} from './people.ts'

/** Lists the users who get or lose the role, or whose role itself changes. */
function listAffectedUsers(database: Database, [path, value]: Changes[number]) {
  const [area, groupId, roleId, userId] = path
  if (!groupId || !roleId) return []
  if (area === 'communityRoles') return readRoleMemberIds(database, groupId, roleId)
  if (area !== 'communityRoleMembers') return []
  if (userId) return hasRole(database, groupId, roleId, userId) === Boolean(value) ? [] : [userId]
  const formerIds = new Set(readRoleMemberIds(database, groupId, roleId))
  return formerIds.symmetricDifference(new Set(Object.keys(Object(value))))
}

/**
 * Before-write hook: updates a timestamp in the settings of users whose roles change, so that their devices
 * reload their permissions and benefits.
 */
export function markChangedRoles(database: Database, changes: Changes) {
  const userIds = new Set(changes.flatMap(change => [...listAffectedUsers(database, change)]))
  const now = Date.now()
  return Object.fromEntries(
    [...userIds]
      .filter(userId => hasSettings(database, userId))
      .map(userId => [`userSettings/${userId}/rolesChangedAt`, now]),
  )
}
