import type {RestrictablePermission} from './permissionLists'

export type RolePermissionKey = 'admin' | RestrictablePermission

export type RolePermissions = Partial<Record<RolePermissionKey, boolean>>

export type RoleBenefits = {
  /** from 0 to 1 */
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
  /** seen by administrators only */
  secret?: boolean
  updatedAt?: number
}

/** What only those who hold a role can see; screens show how much it is. */
export type RoleExclusiveAccess = {benefits?: unknown[]; events?: unknown[]; topics?: unknown[]}

export type RoleDetails = {
  exclusiveAccess?: RoleExclusiveAccess
  /** The paid memberships that come with the role. */
  grantedByMembershipPlans?: {planName?: string}[]
  /** Told to those who lead the group. */
  hasInviteLinks?: boolean
  memberUserIds?: string[]
  role?: RoleRecord
}

/** Who holds each role, by role id. */
export type RoleAssignments = Record<string, {memberUserIds?: string[]}>
