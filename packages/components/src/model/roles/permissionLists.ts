/**
 * The permissions that a group can restrict to some roles, in the order of its settings screen. Each value is
 * the payload field with the ids of the roles that grant the permission.
 */
export const permissionLists = {
  topicsCreate: 'topicsCreateRoleIds',
  eventsCreate: 'eventsCreateRoleIds',
  eventsWrite: 'eventsWriteRoleIds',
  invitesCreate: 'invitesCreateRoleIds',
  benefitsWrite: 'benefitsWriteRoleIds',
  pagesWrite: 'pagesWriteRoleIds',
  checkInsRead: 'checkInReadRoleIds',
} as const

export type RestrictablePermission = keyof typeof permissionLists
export const restrictablePermissions = Object.keys(permissionLists) as RestrictablePermission[]

export type PermissionList = (typeof permissionLists)[RestrictablePermission]

/** An empty list grants the permission to all members. */
export type PermissionLists = Record<PermissionList, string[]>
