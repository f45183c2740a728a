import {FunctionError} from '../../FunctionError.ts'

/**
 * Another leader may have deleted a role since it was chosen. Content for it would be visible to nobody,
 * and a permission limited to it would apply to all members.
 */
export function requireRoles(roles: readonly {id: string}[], chosenIds: readonly string[]) {
  const roleIds = chosenIds.filter(chosenId => !roles.some(({id}) => id === chosenId))
  if (roleIds.length === 0) return
  const reason = {reason: 'role-gone', roleIds}
  throw new FunctionError('permission-denied', 'The group has no such role', reason)
}
