import {
  checkedIds,
  type CheckedRoles,
  isRoleLocked,
  type RolePickerMode,
  toggleRole,
} from './roleChoice'
import type {RoleRecord} from './roleRecords'

const admin: RoleRecord = {id: 'admin', roleType: 'admin'}
const hosts: RoleRecord = {id: 'hosts', roleType: 'custom'}

const press = (roles: RoleRecord[], mode: RolePickerMode) =>
  roles.reduce<CheckedRoles>(
    (checked, role) => toggleRole(role, {checked, mode, roles: [admin, hosts]}),
    {},
  )

it('restrictions always include admins, and are removed by unchecking admins last', () => {
  const restricted = press([hosts], 'permissions')
  expect(checkedIds(restricted).toSorted()).toEqual(['admin', 'hosts'])
  expect(isRoleLocked(admin, restricted, 'permissions')).toBe(true)
  expect(press([hosts, admin], 'permissions')).toEqual(restricted)
  expect(checkedIds(press([hosts, hosts], 'permissions'))).toEqual(['admin'])
  expect(checkedIds(press([hosts, hosts, admin], 'permissions'))).toEqual([])
})

it('normal mode selects roles independently', () =>
  expect(checkedIds(press([hosts], 'normal'))).toEqual(['hosts']))
