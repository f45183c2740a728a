import {MINUTE, WEEK} from '../../time/durations'
import {fetchNow, useApiFetchQuery} from './apiQueries'

export type RolePermissionKey =
  | 'admin'
  | 'benefitsWrite'
  | 'checkInsRead'
  | 'eventsCreate'
  | 'eventsWrite'
  | 'invitesCreate'
  | 'pagesWrite'
  | 'topicsCreate'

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

export type BenefitRecord = {
  benefitId: string
  communityId?: string | null
  description?: string | null
  /** The code is left out for those who hold none of its roles. */
  discount?: {code?: string; description?: string} | null
  imageUrl?: string | null
  lastMessageAt?: number
  name?: string
  /** of a benefit that several groups share */
  networkId?: string | null
  roleIds?: Record<string, unknown> | null
  type?: string | null
  url?: string
}

/** The signed-in user's state in one group, as the back end works it out. */
export type CommunityState = {
  benefits?: BenefitRecord[]
  communityRoles?: RoleRecord[]
  minCodeVersions?: {
    community?: number
    eventsTab?: number
    groupTab?: number
    membersTab?: number
    topicsTab?: number
  }
  /** What the platform takes of each payment, in the currency that the group charges. */
  payments?: {
    platformFeeFixed?: number
    /** from 0 to 1 */
    platformFeeVariable?: number
    presentmentCurrency?: string
  }
  roleBenefits?: RoleBenefits
  rolePermissions?: RolePermissions
  userRoleIds?: string[]
}

export const CommunityStateQueryKey = (communityId: string) =>
  ['communityState', communityId] as const

/** For a save that sends more than was changed: somebody else may have changed the rest. */
export const fetchStateNow = async (communityId: string) =>
  (await fetchNow<CommunityState>({communityId, type: 'communityState'})) ?? {}

export const useCommunityStateQuery = ({
  communityId,
  enabled = true,
}: {
  communityId: string
  enabled?: boolean
}) =>
  useApiFetchQuery<CommunityState>(
    {communityId, type: 'communityState'},
    {
      enabled: enabled && !!communityId,
      gcTime: WEEK,
      queryKey: CommunityStateQueryKey(communityId),
      staleTime: 2 * MINUTE,
    },
  )
