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
import {nothing} from '@/model/store/nothing'
import {ContentLoadState} from '@/model/store/sendState'
import {selectUserContentLoadState, type UiRootState} from '@/model/store/uiSelectors'
import {
  type MembershipStatusRecord,
  PaidMembershipStatus,
  type SubscriptionRecord,
} from './membershipRecords'
import {StripeSubscriptionHelper} from './membershipRules'
import type {StripeState} from './stripeSlice'

/** A stored state of an earlier version may lack any field. */
export type StripeRootState = {stripe: Partial<StripeState>}
/** The slices that tell which group the person looks at, and who they are. */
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

/** Null until the back end has told of the customer. */
export const selectStripeUser = ({stripe}: StripeRootState) => stripe.user ?? null
export const selectStripeUserPaymentMethod = (state: StripeRootState) =>
  selectStripeUser(state)?.paymentMethod ?? null
/** Until then nobody knows whether the person has a card on file. */
export const selectStripeUserLoaded = (state: UiRootState) =>
  selectUserContentLoadState(state)[ContentIds.PAYMENT_CUSTOMER] === ContentLoadState.LOADED
/** Null until loaded. */
export const selectUserPayments = ({stripe}: StripeRootState) => stripe.userPayments ?? null
export const selectIncompletePayments = ({stripe}: StripeRootState) =>
  stripe.incompletePayments ?? null

const selectStripeAccounts = ({stripe}: StripeRootState): StripeState['accounts'] =>
  stripe.accounts ?? nothing
/** By account id. */
export const selectStripePayoutPlaces = ({stripe}: StripeRootState): StripeState['payoutPlaces'] =>
  stripe.payoutPlaces ?? nothing
/** @public */
export const selectStripeAccountToCommunityMap = ({
  stripe,
}: StripeRootState): StripeState['accountToCommunityMap'] => stripe.accountToCommunityMap ?? nothing
export const selectStripeCommunityToAccountMap = ({
  stripe,
}: StripeRootState): StripeState['communityToAccountMap'] => stripe.communityToAccountMap ?? nothing
/** By event id, then by user id. */
export const selectStripeEventPayments = ({
  stripe,
}: StripeRootState): StripeState['eventPayments'] => stripe.eventPayments ?? nothing

// By group id.
export const selectStripeGroupPayments = ({
  stripe,
}: StripeRootState): StripeState['groupPayments'] => stripe.groupPayments ?? nothing
export const selectStripeMembershipPlanAssignments = ({
  stripe,
}: StripeRootState): StripeState['membershipPlanAssignments'] =>
  stripe.membershipPlanAssignments ?? nothing
export const selectStripeMembershipPlanRequests = ({
  stripe,
}: StripeRootState): StripeState['membershipPlanRequests'] =>
  stripe.membershipPlanRequests ?? nothing
export const selectStripeMembershipStatus = ({
  stripe,
}: StripeRootState): StripeState['membershipStatus'] => stripe.membershipStatus ?? nothing
export const selectStripePaidMembershipSettings = ({
  stripe,
}: StripeRootState): StripeState['paidMembershipSettings'] =>
  stripe.paidMembershipSettings ?? nothing
export const selectStripeSubscriptionsForGroup = ({
  stripe,
}: StripeRootState): StripeState['subscriptionsForGroup'] => stripe.subscriptionsForGroup ?? nothing

/** By plan id, of all groups: the reserved plans of two groups share one place here. */
export const selectStripeMembershipTiers = ({
  stripe,
}: StripeRootState): StripeState['membershipPlans'] => stripe.membershipPlans ?? nothing
export const selectStripeSubscriptionsForActiveUser = ({
  stripe,
}: StripeRootState): StripeState['subscriptionsForActiveUser'] =>
  stripe.subscriptionsForActiveUser ?? nothing

/** Whether the person's subscriptions are known; somebody who is signed out has none. */
export const selectUserSubscriptionsLoaded = (state: AuthRootState & UiRootState) =>
  !selectActiveUserId(state) ||
  selectUserContentLoadState(state)[ContentIds.USER_SUBSCRIPTIONS_COLLECTION] ===
    ContentLoadState.LOADED

/** By user id. */
export const selectGroupMembershipStatuses = (
  state: StripeRootState,
  communityId: string,
): Record<string, MembershipStatusRecord> =>
  selectStripeMembershipStatus(state)[communityId] ?? nothing

// Of the group that is open.
type ActiveGroupRootState = CommunitiesRootState & StripeRootState
/** By user id. */
export const selectActiveGroupAllMembershipStatus = (state: ActiveGroupRootState) =>
  selectGroupMembershipStatuses(state, selectActiveCommunityId(state))
/** By user id. */
export const selectActiveGroupSubscriptions = (
  state: ActiveGroupRootState,
): Record<string, SubscriptionRecord> =>
  selectStripeSubscriptionsForGroup(state)[selectActiveCommunityId(state)] ?? nothing
/** The group's list of subscriptions has arrived: only then is a plan without members known to be empty. */
export const selectAreActiveGroupSubscriptionsKnown = (state: ActiveGroupRootState) =>
  selectActiveCommunityId(state) in selectStripeSubscriptionsForGroup(state)
/** Undefined until known, '' where the group has none. @public */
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
  (payments, communityId) => Object.values(payments[communityId] ?? nothing),
)

// Of the person, in the group that they look at.
export const selectUserMembershipStatus = (
  state: AuthRootState & StripeRootState,
  communityId: string,
): MembershipStatusRecord | null =>
  selectStripeMembershipStatus(state)[communityId]?.[selectActiveUserId(state)] ?? null
export const selectActiveUserActiveGroupMembershipStatus = (state: PaymentsRootState) =>
  selectUserMembershipStatus(state, selectActiveCombinedCommunityId(state))
export const selectActiveGroupPaidMembershipStatus = (
  state: PaymentsRootState,
): PaidMembershipStatus => {
  if (!selectActiveUserId(state)) return PaidMembershipStatus.NONE
  return selectActiveUserActiveGroupMembershipStatus(state)?.status || PaidMembershipStatus.UNKNOWN
}

/** The products that count as membership of the group. */
const selectGroupRequiredProductIds = createSelector(
  [
    (state: CommunitiesRootState, communityId: string) =>
      selectAllCommunityProfiles(state)[communityId]?.membershipAcceptedProductIds,
  ],
  productIds => new Set(Object.keys(productIds ?? nothing)),
)
/** @public */
export const selectActiveGroupRequiredProductIds = (
  state: CommunitiesRootState & GroupDiscoveryRootState,
) => selectGroupRequiredProductIds(state, selectActiveCombinedCommunityId(state))

/** One that was never paid, because its authentication was given up, is none. */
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
