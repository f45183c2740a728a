import {createReducer, type Draft, isAnyOf, isDraft, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {SigningOutAction} from '@/model/auth/authActions'
import type {EventPaymentRecord} from '@/model/events/eventRecords'
import {CommunityProfileLoaded} from '@/model/groups/groupsActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import type {
  MembershipPlanRecord,
  MembershipStatusRecord,
  PaidMembershipSettingsRecord,
  SubscriptionRecord,
} from './membershipRecords'
import type {
  ExternalAccountRecord,
  IncompletePaymentRecord,
  PaymentRecord,
  StripeAccountRecord,
  StripeUserRecord,
} from './paymentRecords'
import type {PaywallState} from './PaywallUiState'
import {
  PersistEventPaymentState,
  PersistPaywallState,
  SetActiveMembershipPlanSignUp,
  StripeAccountMappingUpdated,
  StripeAccountUpdated,
  StripeEventPaymentsLoaded,
  StripeGroupPaymentsLoaded,
  StripeIncompletePaymentsLoaded,
  StripeMembershipStatusLoaded_ForActiveUser,
  StripeMembershipStatusLoaded_ForGroup,
  StripeOneEventPaymentLoaded,
  StripePaidMembershipSettingsLoaded,
  StripePayoutPlacesLoaded,
  StripeRemovePaymentMethod,
  StripeSubscriptionsLoaded_ByActiveUser,
  StripeSubscriptionsLoaded_ByGroup,
  StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForActiveUser,
  StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForGroup,
  StripeSubscriptionsMembershipPlanLoaded,
  StripeSubscriptionsMembershipPlanRequestsLoaded,
  StripeUserPaymentsLoaded,
  StripeUserUpdated,
} from './stripeActions'

type ByGroupAndUser<Value> = Record<string, Record<string, Value>>

export type StripeState = {
  /** the groups whose paid membership was read since the app started; what is held of others may be old */
  arePaidMembershipSettingsKnown: Record<string, boolean>
  accounts: Record<string, StripeAccountRecord>
  /** group id by account id */
  accountToCommunityMap: Record<string, string>
  /** the group whose membership is being bought, '' for none */
  activeMembershipPlanSignUp: string
  /** account id by group id, '' for a group known to have none */
  communityToAccountMap: Record<string, string>
  /** by event id, then by user id */
  eventPayments: Record<string, Record<string, EventPaymentRecord>>
  eventPaymentState: {eventId?: string} | null
  groupPayments: Record<string, Record<string, PaymentRecord>>
  /** null until loaded */
  incompletePayments: Record<string, IncompletePaymentRecord> | null
  membershipPlanAssignments: ByGroupAndUser<string>
  membershipPlanRequests: ByGroupAndUser<string>
  /** of every group seen since the sign-in */
  membershipPlans: Record<string, MembershipPlanRecord>
  membershipStatus: ByGroupAndUser<MembershipStatusRecord>
  paidMembershipSettings: Record<string, PaidMembershipSettingsRecord>
  /** by account id: with their numbers, for those who lead the group */
  payoutPlaces: Record<string, Record<string, ExternalAccountRecord>>
  paywallState: Partial<PaywallState> | null
  subscriptionsForActiveUser: Record<string, SubscriptionRecord>
  subscriptionsForGroup: ByGroupAndUser<SubscriptionRecord>
  user: StripeUserRecord | null
  /** null until loaded */
  userPayments: Record<string, PaymentRecord> | null
}

const initialState: StripeState = {
  arePaidMembershipSettingsKnown: {},
  accounts: {},
  accountToCommunityMap: {},
  activeMembershipPlanSignUp: '',
  communityToAccountMap: {},
  eventPayments: {},
  eventPaymentState: null,
  groupPayments: {},
  incompletePayments: null,
  membershipPlanAssignments: {},
  membershipPlanRequests: {},
  membershipPlans: {},
  membershipStatus: {},
  paidMembershipSettings: {},
  payoutPlaces: {},
  paywallState: null,
  subscriptionsForActiveUser: {},
  subscriptionsForGroup: {},
  user: null,
  userPayments: null,
}

/**
 * Records arrive whole with every change of one of them. Those that are equal stay the objects that
 * they were, so that only what changed is redrawn and written to the device.
 */
const put = <Holder extends object, Key extends keyof Holder>(
  holder: Holder,
  key: Key,
  value: Holder[Key],
) => {
  const held = isDraft(holder) ? original<Holder>(holder as Draft<Holder>)?.[key] : undefined
  const kept = replaceEqualDeep(held, value)
  if (kept !== held) holder[key] = kept
}

const mergePlans = (
  state: StripeState,
  plans: Record<string, MembershipPlanRecord | null> | null | undefined,
) => {
  // A state stored by an earlier version may lack any of the maps.
  state.membershipPlans ??= {}
  for (const [planId, plan] of Object.entries(plans ?? {})) {
    if (plan) put(state.membershipPlans, planId, plan)
    else delete state.membershipPlans[planId]
  }
}

export const StripeReducer = createReducer(initialState, builder =>
  builder
    .addCase(PersistEventPaymentState, (state, {payload}) => {
      state.eventPaymentState = payload
    })
    .addCase(PersistPaywallState, (state, {payload}) => {
      state.paywallState = payload
    })
    .addCase(SetActiveMembershipPlanSignUp, (state, {payload}) => {
      state.activeMembershipPlanSignUp = payload
      state.paywallState = null
    })
    .addCase(StripeAccountMappingUpdated, (state, {payload: {accountId, communityId}}) => {
      if (accountId) (state.accountToCommunityMap ??= {})[accountId] = communityId
      if (communityId) (state.communityToAccountMap ??= {})[communityId] = accountId
    })
    .addCase(StripeAccountUpdated, (state, {payload: {account, accountId}}) => {
      if (accountId) put((state.accounts ??= {}), accountId, account)
    })
    .addCase(StripePayoutPlacesLoaded, (state, {payload: {accountId, places}}) =>
      put((state.payoutPlaces ??= {}), accountId, places),
    )
    .addCase(StripeEventPaymentsLoaded, (state, {payload: {eventId, payments}}) =>
      put((state.eventPayments ??= {}), eventId, payments),
    )
    .addCase(StripeOneEventPaymentLoaded, (state, {payload: {eventId, payment, userId}}) => {
      const events = (state.eventPayments ??= {})
      put((events[eventId] ??= {}), userId, payment)
    })
    .addCase(StripeGroupPaymentsLoaded, (state, {payload: {communityId, payments}}) => {
      if (!communityId) return
      const groups = (state.groupPayments ??= {})
      const held = (groups[communityId] ??= {})
      for (const [paymentId, payment] of Object.entries(payments)) put(held, paymentId, payment)
    })
    .addCase(StripeIncompletePaymentsLoaded, (state, {payload}) =>
      put(state, 'incompletePayments', payload),
    )
    .addCase(StripeMembershipStatusLoaded_ForActiveUser, (state, {payload}) => {
      const groups = (state.membershipStatus ??= {})
      put((groups[payload.communityId] ??= {}), payload.userId, payload.membershipStatus)
    })
    .addCase(StripeMembershipStatusLoaded_ForGroup, (state, {payload: {communityId, users}}) =>
      put((state.membershipStatus ??= {}), communityId, users),
    )
    .addCase(StripePaidMembershipSettingsLoaded, (state, {payload: {communityId, settings}}) => {
      ;(state.arePaidMembershipSettingsKnown ??= {})[communityId] = true
      state.paidMembershipSettings ??= {}
      if (!settings) {
        delete state.paidMembershipSettings[communityId]
        return
      }
      put(state.paidMembershipSettings, communityId, settings)
      mergePlans(state, settings.membershipPlans)
    })
    .addCase(StripeRemovePaymentMethod, ({user}) => {
      if (user) delete user.paymentMethod
    })
    .addCase(StripeSubscriptionsLoaded_ByActiveUser, (state, {payload}) =>
      put(state, 'subscriptionsForActiveUser', payload),
    )
    .addCase(StripeSubscriptionsLoaded_ByGroup, (state, {payload: {communityId, map}}) =>
      put((state.subscriptionsForGroup ??= {}), communityId, map),
    )
    .addCase(
      StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForActiveUser,
      (state, {payload: {communityId, planId, userId}}) => {
        const groups = (state.membershipPlanAssignments ??= {})
        ;(groups[communityId] ??= {})[userId] = planId
      },
    )
    .addCase(
      StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForGroup,
      (state, {payload: {communityId, map}}) =>
        put((state.membershipPlanAssignments ??= {}), communityId, map),
    )
    .addCase(StripeSubscriptionsMembershipPlanLoaded, (state, {payload: {plan, planId}}) =>
      mergePlans(state, {[planId]: plan}),
    )
    .addCase(
      StripeSubscriptionsMembershipPlanRequestsLoaded,
      (state, {payload: {communityId, map}}) =>
        put((state.membershipPlanRequests ??= {}), communityId, map),
    )
    .addCase(StripeUserPaymentsLoaded, (state, {payload}) => put(state, 'userPayments', payload))
    .addCase(StripeUserUpdated, (state, {payload}) => put(state, 'user', payload))
    .addCase(CommunityProfileLoaded, (state, {payload}) =>
      mergePlans(state, payload.profile.membershipPlans),
    )
    .addCase(AppColdStart, state => {
      state.arePaidMembershipSettingsKnown = {}
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
