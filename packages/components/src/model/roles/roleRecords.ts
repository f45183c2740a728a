import type {RestrictablePermission} from './permissionLists'

export type RolePermissionKey = 'admin' | RestrictablePermission

export type RolePermissions = Partial<Record<RolePermissionKey, boolean>>

export type RoleBenefits = {
  /** From 0 to 1. */
  eventDiscountPercent?: number
  eventPriorityAccess?: boolean
  paidMembershipExempt?: boolean
}

export type RoleRecord = {
  benefits?: RoleBenefits
  color?: string
  communityId?: string
  createdAt?: number
  description?: string
  icon?: string
  id: string
  name?: string
  permissions?: RolePermissions
  roleType?: 'admin' | 'custom'
  /** Only visible to admins. */
  secret?: boolean
  updatedAt?: number
}

/** Content that only members with the role can see. Screens show the counts. */
export type RoleExclusiveAccess = {benefits?: unknown[]; events?: unknown[]; topics?: unknown[]}

export type RoleDetails = {
  exclusiveAccess?: RoleExclusiveAccess
  /** Membership plans that include the role. */
  grantedByMembershipPlans?: {planName?: string}[]
  /** Only for leaders of the group. */
  hasInviteLinks?: boolean
  memberUserIds?: string[]
  role?: RoleRecord
}

/** Members of each role by role id. */
export type RoleAssignments = Record<string, {memberUserIds?: string[]}>
