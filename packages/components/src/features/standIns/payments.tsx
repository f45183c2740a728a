import type {ReactNode} from 'react'
import type {RoleRecord} from '../data/useCommunityStateQuery'
import type {CommunityMemberRecord} from '../groups/communityRecords'
import type {CommunityProfileRecord} from '../groups/communityProfileRecord'
import type {
  MembershipPlanRecord,
  PaidMembershipSettingsRecord,
} from '../payments/membershipRecords'
import type {PersonalInvite} from './invites'

/** Waits for the payments area: no group asks its members to pay yet. */
export const useActiveUserPaidMembershipStatus = (_group: {
  communityProfile: CommunityProfileRecord | null | undefined
  /** Counts as the person's own role: an invite may bring one that need not pay. */
  roleOverride?: RoleRecord | null
}) => paysNothing
const paysNothing = {
  canUpgradeMembership: false,
  onStartMembership: (_context: string): void => undefined,
  showPaywall: false,
}

/** Whether the sheet that sells memberships is open, for all inside. */
export const PaywallVisibilityContextProvider = ({children}: {children: ReactNode}) => children

export const PaywallContextualMenu: (props: {
  communityId: string
  inviteId?: string
  onComplete?: () => void
  roleId?: string
}) => ReactNode = () => null

export const SupportingMembershipsMenu: (props: {communityId: string}) => ReactNode = () => null

export const SupportingMembershipsCard: (props: {
  communityId: string
  context: string
}) => ReactNode = () => null

export type StripeUserRecord = Record<string, unknown>
const noCustomer: StripeUserRecord = Object.freeze({})
export const selectStripeUser = (_state: unknown) => noCustomer

/** The plan that an admin gave the person in the group that they look at. */
export const selectActiveUserAssignedMembershipPlan = (_state: unknown): {id: string} | null => null

type TrialInputs = {
  communityProfile: CommunityProfileRecord | null | undefined
  invite: PersonalInvite | undefined
  member: CommunityMemberRecord | undefined
  stripeUser: StripeUserRecord
}
export const CommunityProfileUtils = {
  /** in days */
  FreeTrialDuration: (_inputs: TrialInputs) => 0,
  RequiresFreeTrialMembership: (_inputs: TrialInputs) => false,
}

/** The order in which a group shows its plans. */
export const SortMembershipTiers = (one: MembershipPlanRecord, other: MembershipPlanRecord) =>
  (one.order ?? 0) - (other.order ?? 0)

/** What the group around the caller has settled about its paid membership; null where it hasn't. */
export const usePaidMembershipSettings = (): PaidMembershipSettingsRecord | null => null

/** Waits for the administration of paid memberships: a member's request for another plan. */
export const ProspectiveMemberPaymentPlanRequest: (props: {
  communityId: string
  memberId: string
  onClose: () => void
  requestedPlanId: string
}) => ReactNode = () => null
