import {FunctionError} from '../../FunctionError.ts'

/**
 * Another leader may have deleted a role since it was chosen. What is meant for it would reach nobody,
 * and a right that is kept for it alone would be everybody's.
 */
export function requireRoles(roles: readonly {id: string}[], chosenIds: readonly string[]) {
  const roleIds = chosenIds.filter(chosenId => !roles.some(({id}) => id === chosenId))
  if (roleIds.length === 0) return
  const reason = {reason: 'role-gone', roleIds}
  throw new FunctionError('permission-denied', 'The group has no such role', reason)
}
