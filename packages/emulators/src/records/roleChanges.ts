import type {Changes, Database} from '../database/Database.ts'
import {hasRole, readRoleMemberIds} from './membership.ts'
import {hasSettings} from './people.ts'

/** Lists the users who get or lose a role. */
function listChangedHolders(database: Database, [path, value]: Changes[number]) {
  const [area, groupId, roleId, userId] = path
  if (area !== 'communityRoleMembers' || !groupId || !roleId) return []
  if (userId) return hasRole(database, groupId, roleId, userId) === Boolean(value) ? [] : [userId]
  const formerIds = new Set(readRoleMemberIds(database, groupId, roleId))
  return [...formerIds.symmetricDifference(new Set(Object.keys(Object(value))))]
}

/**
 * Before-write hook: updates `rolesChangedAt`, so that devices reload permissions and benefits. It is in the
 * settings of users who get or lose a role, and in the record of a group whose roles themselves change.
 */
export function markChangedRoles(database: Database, changes: Changes) {
  const userIds = changes.flatMap(change => listChangedHolders(database, change))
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
