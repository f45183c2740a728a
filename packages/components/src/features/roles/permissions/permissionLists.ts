import type {RolePermissionKey, RoleRecord} from '@/model/roles/roleRecords'
import {mergeValues} from '@/ui/forms/mergeValues'

/** Which list of a save grants which permission, in the order of the screen. */
export const permissionLists = [
  ['topicsCreate', 'topicsCreateRoleIds'],
  ['eventsCreate', 'eventsCreateRoleIds'],
  ['eventsWrite', 'eventsWriteRoleIds'],
  ['invitesCreate', 'invitesCreateRoleIds'],
  ['benefitsWrite', 'benefitsWriteRoleIds'],
  ['pagesWrite', 'pagesWriteRoleIds'],
  ['checkInsRead', 'checkInReadRoleIds'],
] as const satisfies readonly (readonly [RolePermissionKey, string])[]

type PermissionList = (typeof permissionLists)[number][1]
/** An empty list opens the permission to all members. */
export type PermissionLists = Record<PermissionList, string[]>

export const readPermissionLists = (roles: readonly RoleRecord[]) =>
  Object.fromEntries(
    permissionLists.map(([permission, list]) => [
      list,
      roles.filter(({permissions}) => permissions?.[permission]).map(({id}) => id),
    ]),
  ) as PermissionLists

/** Nobody's restriction is joined with "all members": that would restrict it to whom one has added. */
const mergeRestrictions = (over: string[], own: string[], current: string[]) =>
  current.length === 0 || own.length === 0 ? own : mergeValues(over, own, current)

export const permissionMerges = Object.fromEntries(
  permissionLists.map(([, list]) => [list, mergeRestrictions]),
) as Record<PermissionList, typeof mergeRestrictions>
