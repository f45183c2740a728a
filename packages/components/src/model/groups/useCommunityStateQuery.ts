import type {BenefitRecord} from '@/model/content/benefitRecord'
import {fetchLatest, useApiFetchQuery} from '@/model/data/calls/apiQueries'
import type {RoleBenefits, RolePermissions, RoleRecord} from '@/model/roles/roleRecords'
import {MINUTE, WEEK} from '@/model/time/durations'

/** The signed-in user's state in one group, as the back end works it out. */
export type CommunityState = {
  benefits?: BenefitRecord[]
  communityRoles?: RoleRecord[]
  /** All that there is to say to somebody who was banned. */
  isBanned?: boolean
  /** They have to pay first, and stand outside until then. */
  isUnpaid?: boolean
  /** Everybody has left the group, and it waits for them alone. */
  mayLeadAgain?: boolean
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
export const fetchLatestCommunityState = async (communityId: string) =>
  (await fetchLatest<CommunityState>({communityId, type: 'communityState'})) ?? {}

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
