import {createSelector} from '@reduxjs/toolkit'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveEvent} from '@/model/events/eventsSelectors'
import {
  type CommunitiesRootState,
  selectActiveCombinedCommunityId,
  selectActiveCommunityId,
  selectAllCommunityProfiles,
  selectCommunityMember,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {emptyRecord} from '@/model/store/emptyRecord'
import {addDays, daysBetween, startOfDay} from '@/model/time/dates'
import {
  type MembershipPlanRecord,
  PaidMembershipStatus,
  type PaidMembershipSettingsRecord,
  ReservedPlanId,
} from '../membershipRecords'
import {StripeSubscriptionHelper} from '../membershipRules'
import type {PaymentRecord} from '../paymentRecords'
import {
  type PaymentsRootState,
  selectActiveGroupSubscriptions,
  selectStripeGroupPayments,
  selectStripeMembershipPlanAssignments,
  selectStripeMembershipTiers,
  selectStripePaidMembershipSettings,
  selectStripeUser,
  selectUserGroupSubscription,
  selectUserMembershipStatus,
  type StripeRootState,
} from '../stripeSelectors'
import {SortMembershipTiers} from './SortMembershipTiers'

type Plans = Readonly<Record<string, MembershipPlanRecord>>
type ActiveGroupRootState = CommunitiesRootState & StripeRootState

// Settings of a group, by default the active one, including drafts.
export const selectActiveGroupPaidMembershipSettings = (
  state: ActiveGroupRootState,
  communityId = selectActiveCommunityId(state),
): PaidMembershipSettingsRecord | null =>
  selectStripePaidMembershipSettings(state)[communityId] ?? null
/** Whether the settings have been loaded since the app started, even if the group has none. */
export const selectArePaidMembershipSettingsKnown = (
  state: ActiveGroupRootState,
  communityId = selectActiveCommunityId(state),
) => state.stripe.arePaidMembershipSettingsKnown?.[communityId] === true
export const selectActiveGroupAllMembershipPlans = (
  state: ActiveGroupRootState,
  communityId?: string,
): Plans =>
  selectActiveGroupPaidMembershipSettings(state, communityId)?.membershipPlans ?? emptyRecord
export const selectActiveGroupActiveMembershipPlans = createSelector(
  [selectActiveGroupAllMembershipPlans],
  plans => SortMembershipTiers(Object.values(plans).filter(({active}) => active)),
)
export const selectActiveGroupActiveMembershipPlansForAmin = selectActiveGroupActiveMembershipPlans

/** User ids by the plan that an admin assigned to them. */
export const selectActiveGroupMembershipPlanAssignments = createSelector(
  [
    (state: ActiveGroupRootState, communityId = selectActiveCommunityId(state)) =>
      selectStripeMembershipPlanAssignments(state)[communityId],
  ],
  assignments => {
    const userIds = new Map<string, Set<string>>()
    for (const [userId, planId] of Object.entries(assignments ?? emptyRecord)) {
      // The current user's entry is '' if no plan is assigned.
      if (!planId) continue
      userIds.set(planId, (userIds.get(planId) ?? new Set()).add(userId))
    }
    return userIds
  },
)

/**
 * User ids by plan. Each member counts once: an assigned plan takes precedence over a subscription.
 */
export const selectActiveGroupAllMembershipPlanUserIds = createSelector(
  [
    (state: ActiveGroupRootState, communityId = selectActiveCommunityId(state)) =>
      selectCommunityMembersForCommunityId(state, communityId),
    selectActiveGroupMembershipPlanAssignments,
    selectActiveGroupSubscriptions,
  ],
  (members, assignments, subscriptions) => {
    const counted = new Set<string>()
    const userIds = new Map<string, Set<string>>()
    const userIdsOfPlan = (planId: string) => {
      const ids = userIds.get(planId) ?? new Set<string>()
      userIds.set(planId, ids)
      return ids
    }
    const isSkipped = (userId: string) => !members[userId] || counted.has(userId)
    for (const [planId, assigned] of assignments) {
      const ids = userIdsOfPlan(planId)
      for (const userId of assigned) {
        if (isSkipped(userId)) continue
        ids.add(userId)
        counted.add(userId)
      }
    }
    for (const [userId, {priceId, status = ''}] of Object.entries(subscriptions)) {
      if (isSkipped(userId)) continue
      counted.add(userId)
      if (priceId && StripeSubscriptionHelper.IsActiveStatus(status))
        userIdsOfPlan(priceId).add(userId)
    }
    return userIds
  },
)

// Plans that a group offers to the current user. Each selector has a variant for the group being
// viewed.
const selectProfilePlans = (state: CommunitiesRootState, communityId: string): Plans =>
  selectAllCommunityProfiles(state)[communityId]?.membershipPlans ?? emptyRecord

/**
 * Finds a plan by its id or its price's id. Looks in the group's own plans first, because reserved
 * plans have the same ids in every group.
 */
const selectPlan = (
  state: ActiveGroupRootState,
  communityId: string,
  id: string | undefined,
): MembershipPlanRecord | null => {
  if (!id) return null
  const find = (plans: Plans) =>
    plans[id] ?? Object.values(plans).find(plan => plan.id === id || plan.price?.id === id)
  return (
    find(selectProfilePlans(state, communityId)) ?? find(selectStripeMembershipTiers(state)) ?? null
  )
}

const selectAssignedPlanId = (state: PaymentsRootState, communityId: string) =>
  selectStripeMembershipPlanAssignments(state)[communityId]?.[selectActiveUserId(state)] ?? ''

/** The plan that an admin assigned to the user; only its id until the plan is loaded. */
export const selectUserAssignedPlan: (
  state: PaymentsRootState,
  communityId: string,
) => MembershipPlanRecord | null = createSelector(
  [
    selectAssignedPlanId,
    (state: PaymentsRootState, communityId: string) =>
      selectPlan(state, communityId, selectAssignedPlanId(state, communityId)),
  ],
  (id, plan) => plan ?? (id ? {id} : null),
)
/** @public */
export const selectActiveUserAssignedMembershipPlan = (state: PaymentsRootState) =>
  selectUserAssignedPlan(state, selectActiveCombinedCommunityId(state))

const reservedIds: readonly (string | undefined)[] = Object.values(ReservedPlanId)

const selectInvitedPlanId = (state: PaymentsRootState, communityId: string) =>
  selectStripeUser(state)?.invitedPlanIds?.[communityId]

/** The plans that the user can choose from. */
export const selectGroupPaymentPlans = createSelector(
  [selectUserAssignedPlan, selectProfilePlans, selectInvitedPlanId],
  (assignedPlan, plans, invitedId): MembershipPlanRecord[] => {
    if (assignedPlan) {
      // Assigning the plan counts as approval.
      const {requiresApproval: _, ...plan} = assignedPlan
      return [plan]
    }
    const isInvited = ({id}: MembershipPlanRecord) => id === invitedId
    const offered = SortMembershipTiers(
      Object.values(plans).filter(
        plan =>
          plan.active && (plan.userVisible || isInvited(plan)) && !reservedIds.includes(plan.id),
      ),
    )
    // A plan from an invitation comes first, even if it is hidden.
    return [...offered.filter(isInvited), ...offered.filter(plan => !isInvited(plan))]
  },
)
/** @public */
export const selectActiveGroupSortedPaymentPlans = (state: PaymentsRootState) =>
  selectGroupPaymentPlans(state, selectActiveCombinedCommunityId(state))

/** The plan that represents the group's membership. */
export const selectActiveGroupPrimaryPaymentPlan = (
  state: PaymentsRootState,
): MembershipPlanRecord | null => {
  const communityId = selectActiveCombinedCommunityId(state)
  const offered = Object.values(selectProfilePlans(state, communityId)).filter(
    ({active, userVisible}) => active && userVisible,
  )
  return (
    selectUserAssignedPlan(state, communityId) ??
    offered.find(({primary}) => primary) ??
    offered[0] ??
    null
  )
}

export const selectUserGroupPlan = (state: PaymentsRootState, communityId: string) =>
  selectPlan(state, communityId, selectUserGroupSubscription(state, communityId)?.priceId)
export const selectUserGroupNextPlan = (state: PaymentsRootState, communityId: string) =>
  selectPlan(state, communityId, selectUserGroupSubscription(state, communityId)?.nextPeriodPriceId)
/** @public */
export const selectActiveUserActiveSubscriptionMembershipTier = (state: PaymentsRootState) =>
  selectUserGroupPlan(state, selectActiveCombinedCommunityId(state))
/** @public */
export const selectActiveUserActiveSubscriptionNextMembershipTier = (state: PaymentsRootState) =>
  selectUserGroupNextPlan(state, selectActiveCombinedCommunityId(state))

/**
 * When the user's free trial ends or ended. If they have none, when it would end if it started now.
 */
export const selectGroupFreeTrialEnd = (state: PaymentsRootState, communityId: string) => {
  const userId = selectActiveUserId(state)
  const {TRIAL_EXPIRED, TRIALING} = PaidMembershipStatus
  const membership = selectUserMembershipStatus(state, communityId)
  if (membership?.status === TRIALING || membership?.status === TRIAL_EXPIRED) {
    return membership.currentPeriodEndTimestamp ?? 0
  }
  const subscription = selectUserGroupSubscription(state, communityId)
  if (subscription?.status === 'trialing') {
    return subscription.currentPeriodEndTimestamp ?? 0
  }
  const member = selectCommunityMember(state, communityId, userId)
  const {freeTrialNumDays = 0} = selectAllCommunityProfiles(state)[communityId] ?? emptyRecord
  return addDays(member?.timestampFirstJoined ?? startOfDay(Date.now()), freeTrialNumDays)
}

// Not memoized, because the results depend on the current time.
const selectGroupFreeTrialNumDaysRemaining = (state: PaymentsRootState, communityId: string) =>
  Math.max(0, daysBetween(Date.now(), selectGroupFreeTrialEnd(state, communityId)))
export const selectFreeTrialNumDaysRemaining = (state: PaymentsRootState) =>
  selectGroupFreeTrialNumDaysRemaining(state, selectActiveCombinedCommunityId(state))
/** @public */
export const selectFreeTrialEnd = (state: PaymentsRootState) =>
  selectGroupFreeTrialEnd(state, selectActiveCombinedCommunityId(state))
/** When a user who signs up now pays for the first time; 0 means immediately. @public */
export const selectActiveGroupBillingStartTimestamp = (state: PaymentsRootState) => {
  const days = selectFreeTrialNumDaysRemaining(state)
  return days && addDays(Date.now(), days)
}
/** @public */
export const selectActiveGroupRequiresPaidMembershipToJoin = (state: PaymentsRootState) =>
  selectActiveGroupPrimaryPaymentPlan(state) !== null &&
  selectFreeTrialNumDaysRemaining(state) === 0

const noPayments: PaymentRecord[] = []

/** @public */
export const selectActiveEventGroupPayments = createSelector(
  [selectActiveEvent, selectStripeGroupPayments],
  ({communityId, eventId}, payments) =>
    communityId && eventId
      ? Object.values(payments[communityId] ?? emptyRecord).filter(one => one.eventId === eventId)
      : noPayments,
)
