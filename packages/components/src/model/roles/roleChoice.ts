import type {RoleRecord} from './roleRecords'

/**
 * In "permissions" mode, no selection means all members, and each restriction includes the admins.
 */
export type RolePickerMode = 'normal' | 'permissions'
export type CheckedRoles = Readonly<Record<string, boolean>>

export const checkedIds = (checked: CheckedRoles) => Object.keys(checked).filter(id => checked[id])

/** Whether the role makes its members leaders of the group. */
export const isAdminRole = ({permissions, roleType}: RoleRecord) =>
  roleType === 'admin' || permissions?.admin === true

/**
 * Keeps the admin role selected while others are: otherwise, deleting the last other role would
 * grant the permission to everybody.
 */
export const isRoleLocked = ({roleType}: RoleRecord, checked: CheckedRoles, mode: RolePickerMode) =>
  mode === 'permissions' && roleType === 'admin' && checkedIds(checked).length > 1

export const toggleRole = (
  role: RoleRecord,
  {
    checked,
    mode,
    roles,
  }: {checked: CheckedRoles; mode: RolePickerMode; roles: readonly RoleRecord[]},
): CheckedRoles => {
  if (isRoleLocked(role, checked, mode)) return checked
  const next = {...checked, [role.id]: !checked[role.id]}
  const admin = roles.find(({roleType}) => roleType === 'admin')
  if (mode === 'permissions' && admin && role.id !== admin.id) next[admin.id] = true
  return next
}
