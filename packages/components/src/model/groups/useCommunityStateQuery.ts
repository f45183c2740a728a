import type {BenefitRecord} from '@/model/content/benefitRecord'
import {fetchLatest, useApiFetchQuery} from '@/model/data/calls/apiQueries'
import type {RoleBenefits, RolePermissions, RoleRecord} from '@/model/roles/roleRecords'
import {translateAdminRole} from '@/model/roles/translateAdminRole'
import {MINUTE, WEEK} from '@/model/time/durations'

/** The signed-in user's permissions and status in a group, computed by the back end. */
export type CommunityState = {
  benefits?: BenefitRecord[]
  communityRoles?: RoleRecord[]
  /** The user is banned. All other fields are absent. */
  isBanned?: boolean
  /** The user must pay before they have access to the group. */
  isUnpaid?: boolean
  /** All members have left the group, and only this user can reactivate it. */
  mayLeadAgain?: boolean
  minCodeVersions?: {
    community?: number
    eventsTab?: number
    groupTab?: number
    membersTab?: number
    topicsTab?: number
  }
  /** The platform's fee for each payment, in the currency that the group charges. */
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

/** Matches the queries of all groups. */
export const communityStateQueriesKey = ['communityState'] as const

export const CommunityStateQueryKey = (communityId: string) =>
  [...communityStateQueriesKey, communityId] as const

/**
 * Fetches the current state before a save that also sends unchanged fields, which other users may have
 * changed.
 */
export const fetchLatestCommunityState = async (communityId: string) =>
  (await fetchLatest<CommunityState>({communityId, type: 'communityState'})) ?? {}

const translateRoles = (state: CommunityState | null) =>
  state?.communityRoles
    ? {...state, communityRoles: state.communityRoles.map(translateAdminRole)}
    : state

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
      select: translateRoles,
      staleTime: 2 * MINUTE,
    },
  )
