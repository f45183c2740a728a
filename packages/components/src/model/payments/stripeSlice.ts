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
  /**
   * groups whose settings were loaded since the app started; other stored settings may be outdated
   */
  arePaidMembershipSettingsKnown: Record<string, boolean>
  accounts: Record<string, StripeAccountRecord>
  /** group id by account id */
  accountToCommunityMap: Record<string, string>
  /** the group whose membership is being bought, '' for none */
  activeMembershipPlanSignUp: string
  /** account id by group id, '' if the group has none */
  communityToAccountMap: Record<string, string>
  /** by event id, then by user id */
  eventPayments: Record<string, Record<string, EventPaymentRecord>>
  eventPaymentState: {eventId?: string} | null
  groupPayments: Record<string, Record<string, PaymentRecord>>
  /** null until loaded */
  incompletePayments: Record<string, IncompletePaymentRecord> | null
  membershipPlanAssignments: ByGroupAndUser<string>
  membershipPlanRequests: ByGroupAndUser<string>
  /** plans of all groups viewed since the sign-in */
  membershipPlans: Record<string, MembershipPlanRecord>
  membershipStatus: ByGroupAndUser<MembershipStatusRecord>
  paidMembershipSettings: Record<string, PaidMembershipSettingsRecord>
  /** by account id, with account numbers; only for leaders of the group */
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
 * Keeps the existing objects of unchanged records, because listeners deliver all records whenever
 * one changes. Only changed records are then re-rendered and persisted.
 */
const setIfChanged = <Holder extends object, Key extends keyof Holder>(
  holder: Holder,
  key: Key,
  value: Holder[Key],
) => {
  const current = isDraft(holder) ? original<Holder>(holder as Draft<Holder>)?.[key] : undefined
  const next = replaceEqualDeep(current, value)
  if (next !== current) holder[key] = next
}

const mergePlans = (
  state: StripeState,
  plans: Record<string, MembershipPlanRecord | null> | null | undefined,
) => {
  // State stored by an older version of the app may lack any of the maps.
  state.membershipPlans ??= {}
  for (const [planId, plan] of Object.entries(plans ?? {})) {
    if (plan) setIfChanged(state.membershipPlans, planId, plan)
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
      if (accountId) setIfChanged((state.accounts ??= {}), accountId, account)
    })
    .addCase(StripePayoutPlacesLoaded, (state, {payload: {accountId, places}}) =>
      setIfChanged((state.payoutPlaces ??= {}), accountId, places),
    )
    .addCase(StripeEventPaymentsLoaded, (state, {payload: {eventId, payments}}) =>
      setIfChanged((state.eventPayments ??= {}), eventId, payments),
    )
    .addCase(StripeOneEventPaymentLoaded, (state, {payload: {eventId, payment, userId}}) => {
      const events = (state.eventPayments ??= {})
      setIfChanged((events[eventId] ??= {}), userId, payment)
    })
    .addCase(StripeGroupPaymentsLoaded, (state, {payload: {communityId, payments}}) => {
      if (!communityId) return
      const groups = (state.groupPayments ??= {})
      const groupPayments = (groups[communityId] ??= {})
      for (const [paymentId, payment] of Object.entries(payments))
        setIfChanged(groupPayments, paymentId, payment)
    })
    .addCase(StripeIncompletePaymentsLoaded, (state, {payload}) =>
      setIfChanged(state, 'incompletePayments', payload),
    )
    .addCase(StripeMembershipStatusLoaded_ForActiveUser, (state, {payload}) => {
      const groups = (state.membershipStatus ??= {})
      setIfChanged((groups[payload.communityId] ??= {}), payload.userId, payload.membershipStatus)
    })
    .addCase(StripeMembershipStatusLoaded_ForGroup, (state, {payload: {communityId, users}}) =>
      setIfChanged((state.membershipStatus ??= {}), communityId, users),
    )
    .addCase(StripePaidMembershipSettingsLoaded, (state, {payload: {communityId, settings}}) => {
      ;(state.arePaidMembershipSettingsKnown ??= {})[communityId] = true
      state.paidMembershipSettings ??= {}
      if (!settings) {
        delete state.paidMembershipSettings[communityId]
        return
      }
      setIfChanged(state.paidMembershipSettings, communityId, settings)
      mergePlans(state, settings.membershipPlans)
    })
    .addCase(StripeRemovePaymentMethod, ({user}) => {
      if (user) delete user.paymentMethod
    })
    .addCase(StripeSubscriptionsLoaded_ByActiveUser, (state, {payload}) =>
      setIfChanged(state, 'subscriptionsForActiveUser', payload),
    )
    .addCase(StripeSubscriptionsLoaded_ByGroup, (state, {payload: {communityId, map}}) =>
      setIfChanged((state.subscriptionsForGroup ??= {}), communityId, map),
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
        setIfChanged((state.membershipPlanAssignments ??= {}), communityId, map),
    )
    .addCase(StripeSubscriptionsMembershipPlanLoaded, (state, {payload: {plan, planId}}) =>
      mergePlans(state, {[planId]: plan}),
    )
    .addCase(
      StripeSubscriptionsMembershipPlanRequestsLoaded,
      (state, {payload: {communityId, map}}) =>
        setIfChanged((state.membershipPlanRequests ??= {}), communityId, map),
    )
    .addCase(StripeUserPaymentsLoaded, (state, {payload}) =>
      setIfChanged(state, 'userPayments', payload),
    )
    .addCase(StripeUserUpdated, (state, {payload}) => setIfChanged(state, 'user', payload))
    .addCase(CommunityProfileLoaded, (state, {payload}) =>
      mergePlans(state, payload.profile.membershipPlans),
    )
    .addCase(AppColdStart, state => {
      state.arePaidMembershipSettingsKnown = {}
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
