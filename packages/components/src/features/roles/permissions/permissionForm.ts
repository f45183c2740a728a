import {
  type PermissionList,
  type PermissionLists,
  permissionLists,
  restrictablePermissions,
} from '@/model/roles/permissionLists'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {mergeValues} from '@/ui/forms/mergeValues'

export const permissionEntries = restrictablePermissions.map(
  permission => [permission, permissionLists[permission]] as const,
)

export const toPermissionLists = (roles: readonly RoleRecord[]) =>
  Object.fromEntries(
    permissionEntries.map(([permission, list]) => [
      list,
      roles.filter(({permissions}) => permissions?.[permission]).map(({id}) => id),
    ]),
  ) as PermissionLists

/** An empty list means "all members": merging it with added roles would restrict the permission to those. */
const mergeRestrictions = (base: string[], own: string[], current: string[]) =>
  current.length === 0 || own.length === 0 ? own : mergeValues(base, own, current)

export const permissionMerges = Object.fromEntries(
  permissionEntries.map(([, list]) => [list, mergeRestrictions]),
) as Record<PermissionList, typeof mergeRestrictions>
