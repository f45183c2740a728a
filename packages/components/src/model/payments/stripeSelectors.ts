import {createSelector} from '@reduxjs/toolkit'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {
  type CommunitiesRootState,
  type GroupDiscoveryRootState,
  selectActiveCombinedCommunityId,
  selectActiveCommunityId,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {ContentIds} from '@/model/store/ContentIds'
import {emptyRecord} from '@/model/store/emptyRecord'
import {ContentLoadState} from '@/model/store/sendState'
import {selectUserContentLoadState, type UiRootState} from '@/model/store/uiSelectors'
import {
  type MembershipStatusRecord,
  PaidMembershipStatus,
  type SubscriptionRecord,
} from './membershipRecords'
import {StripeSubscriptionHelper} from './membershipRules'
import type {StripeState} from './stripeSlice'

/** State stored by an older version of the app may lack any field. */
export type StripeRootState = {stripe: Partial<StripeState>}
/** The slices with the current user and the group being viewed. */
export type PaymentsRootState = AuthRootState &
  CommunitiesRootState &
  GroupDiscoveryRootState &
  StripeRootState

export const selectGroupMembershipSignUp_CommunityId = ({stripe}: StripeRootState) =>
  stripe.activeMembershipPlanSignUp ?? ''
export const selectPersistedPaywallState = ({stripe}: StripeRootState) =>
  stripe.paywallState ?? null
/** @public */
export const selectPersistedEventPaymentState = ({stripe}: StripeRootState) =>
  stripe.eventPaymentState ?? null

/** Null until loaded. */
export const selectStripeUser = ({stripe}: StripeRootState) => stripe.user ?? null
export const selectStripeUserPaymentMethod = (state: StripeRootState) =>
  selectStripeUser(state)?.paymentMethod ?? null
/** False until it is known whether the user has a saved card. */
export const selectStripeUserLoaded = (state: UiRootState) =>
  selectUserContentLoadState(state)[ContentIds.PAYMENT_CUSTOMER] === ContentLoadState.LOADED
/** Null until loaded. */
export const selectUserPayments = ({stripe}: StripeRootState) => stripe.userPayments ?? null
export const selectIncompletePayments = ({stripe}: StripeRootState) =>
  stripe.incompletePayments ?? null

const selectStripeAccounts = ({stripe}: StripeRootState): StripeState['accounts'] =>
  stripe.accounts ?? emptyRecord
/** By account id. */
export const selectStripePayoutPlaces = ({stripe}: StripeRootState): StripeState['payoutPlaces'] =>
  stripe.payoutPlaces ?? emptyRecord
/** @public */
export const selectStripeAccountToCommunityMap = ({
  stripe,
}: StripeRootState): StripeState['accountToCommunityMap'] =>
  stripe.accountToCommunityMap ?? emptyRecord
export const selectStripeCommunityToAccountMap = ({
  stripe,
}: StripeRootState): StripeState['communityToAccountMap'] =>
  stripe.communityToAccountMap ?? emptyRecord
/** By event id, then by user id. */
export const selectStripeEventPayments = ({
  stripe,
}: StripeRootState): StripeState['eventPayments'] => stripe.eventPayments ?? emptyRecord

// By group id.
export const selectStripeGroupPayments = ({
  stripe,
}: StripeRootState): StripeState['groupPayments'] => stripe.groupPayments ?? emptyRecord
export const selectStripeMembershipPlanAssignments = ({
  stripe,
}: StripeRootState): StripeState['membershipPlanAssignments'] =>
  stripe.membershipPlanAssignments ?? emptyRecord
export const selectStripeMembershipPlanRequests = ({
  stripe,
}: StripeRootState): StripeState['membershipPlanRequests'] =>
  stripe.membershipPlanRequests ?? emptyRecord
export const selectStripeMembershipStatus = ({
  stripe,
}: StripeRootState): StripeState['membershipStatus'] => stripe.membershipStatus ?? emptyRecord
export const selectStripePaidMembershipSettings = ({
  stripe,
}: StripeRootState): StripeState['paidMembershipSettings'] =>
  stripe.paidMembershipSettings ?? emptyRecord
export const selectStripeSubscriptionsForGroup = ({
  stripe,
}: StripeRootState): StripeState['subscriptionsForGroup'] =>
  stripe.subscriptionsForGroup ?? emptyRecord

/**
 * Plans of all groups by id. Reserved plans have the same ids in every group, so they overwrite
 * each other.
 */
export const selectStripeMembershipTiers = ({
  stripe,
}: StripeRootState): StripeState['membershipPlans'] => stripe.membershipPlans ?? emptyRecord
export const selectStripeSubscriptionsForActiveUser = ({
  stripe,
}: StripeRootState): StripeState['subscriptionsForActiveUser'] =>
  stripe.subscriptionsForActiveUser ?? emptyRecord

/** Whether the user's subscriptions are loaded; always true for signed-out users. */
export const selectUserSubscriptionsLoaded = (state: AuthRootState & UiRootState) =>
  !selectActiveUserId(state) ||
  selectUserContentLoadState(state)[ContentIds.USER_SUBSCRIPTIONS_COLLECTION] ===
    ContentLoadState.LOADED

/** By user id. */
export const selectGroupMembershipStatuses = (
  state: StripeRootState,
  communityId: string,
): Record<string, MembershipStatusRecord> =>
  selectStripeMembershipStatus(state)[communityId] ?? emptyRecord

// Selectors for a group, by default the active one.
type ActiveGroupRootState = CommunitiesRootState & StripeRootState
/** By user id. */
export const selectActiveGroupAllMembershipStatus = (state: ActiveGroupRootState) =>
  selectGroupMembershipStatuses(state, selectActiveCommunityId(state))
/** By user id. */
export const selectActiveGroupSubscriptions = (
  state: ActiveGroupRootState,
  communityId = selectActiveCommunityId(state),
): Record<string, SubscriptionRecord> =>
  selectStripeSubscriptionsForGroup(state)[communityId] ?? emptyRecord
/**
 * Whether the group's subscriptions are loaded. Before that, a plan may only seem to have no
 * members.
 */
export const selectAreActiveGroupSubscriptionsKnown = (state: ActiveGroupRootState) =>
  selectActiveCommunityId(state) in selectStripeSubscriptionsForGroup(state)
/** Undefined until loaded, '' if the group has none. @public */
export const selectActiveCommunityStripeAccountId = (
  state: ActiveGroupRootState,
): string | undefined => selectStripeCommunityToAccountMap(state)[selectActiveCommunityId(state)]
export const selectGroupStripeAccount = (state: StripeRootState, communityId: string) =>
  selectStripeAccounts(state)[selectStripeCommunityToAccountMap(state)[communityId] ?? ''] ?? null
/** @public */
export const selectLinkedStripeAccount = (state: ActiveGroupRootState) =>
  selectGroupStripeAccount(state, selectActiveCommunityId(state))
export const selectActiveGroupPayments = createSelector(
  [selectStripeGroupPayments, selectActiveCommunityId],
  (payments, communityId) => Object.values(payments[communityId] ?? emptyRecord),
)

// Selectors for the current user in the group being viewed.
export const selectUserMembershipStatus = (
  state: AuthRootState & StripeRootState,
  communityId: string,
): MembershipStatusRecord | null =>
  selectStripeMembershipStatus(state)[communityId]?.[selectActiveUserId(state)] ?? null
export const selectActiveUserActiveGroupMembershipStatus = (state: PaymentsRootState) =>
  selectUserMembershipStatus(state, selectActiveCombinedCommunityId(state))
/** @public */
export const selectActiveGroupPaidMembershipStatus = (
  state: PaymentsRootState,
): PaidMembershipStatus => {
  if (!selectActiveUserId(state)) return PaidMembershipStatus.NONE
  return selectActiveUserActiveGroupMembershipStatus(state)?.status || PaidMembershipStatus.UNKNOWN
}

/** The products that entitle their subscribers to membership of the group. */
const selectGroupRequiredProductIds = createSelector(
  [
    (state: CommunitiesRootState, communityId: string) =>
      selectAllCommunityProfiles(state)[communityId]?.membershipAcceptedProductIds,
  ],
  productIds => new Set(Object.keys(productIds ?? emptyRecord)),
)
/** @public */
export const selectActiveGroupRequiredProductIds = (
  state: CommunitiesRootState & GroupDiscoveryRootState,
) => selectGroupRequiredProductIds(state, selectActiveCombinedCommunityId(state))

/** "incomplete" means that the user never completed the first payment. */
const isCurrent = ({status = ''}: SubscriptionRecord) =>
  status !== 'incomplete' && !StripeSubscriptionHelper.IsTerminalStatus(status)

export const selectUserGroupSubscription = createSelector(
  [selectStripeSubscriptionsForActiveUser, selectGroupRequiredProductIds],
  (subscriptions, productIds): SubscriptionRecord | null =>
    Object.values(subscriptions).find(
      subscription =>
        isCurrent(subscription) &&
        !!subscription.productId &&
        productIds.has(subscription.productId),
    ) ?? null,
)
/** @public */
export const selectActiveUserActiveGroupSubscription = (
  state: CommunitiesRootState & GroupDiscoveryRootState & StripeRootState,
) => selectUserGroupSubscription(state, selectActiveCombinedCommunityId(state))
