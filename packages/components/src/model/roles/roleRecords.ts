import type {RoleRecord} from '../data/calls/useCommunityStateQuery'

/** What only those who hold a role can see; screens show how much it is. */
export type RoleExclusiveAccess = {benefits?: unknown[]; events?: unknown[]; topics?: unknown[]}

export type RoleDetails = {
  exclusiveAccess?: RoleExclusiveAccess
  /** The paid memberships that come with the role. */
  grantedByMembershipPlans?: {planName?: string}[]
  memberUserIds?: string[]
  role?: RoleRecord
}

/** Who holds each role, by role id. */
export type RoleAssignments = Record<string, {memberUserIds?: string[]}>
