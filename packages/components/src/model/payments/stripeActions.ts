import {createAction} from '@reduxjs/toolkit'
import type {EventPaymentRecord} from '@/model/events/eventRecords'
import type {
  MembershipPlanAssignmentMap,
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

type OfCommunity<Fields> = Fields & {communityId: string}
/** By user id. */
type PlanIds = Record<string, string>

/** Stores the paywall's state, to restore it when the paywall reopens. */
export const PersistPaywallState = createAction<Partial<PaywallState> | null>(
  'stripe/PersistPaywallState',
)
/** Stores the event checkout to reopen on the event page. */
export const PersistEventPaymentState = createAction<{eventId?: string} | null>(
  'stripe/PersistEventPaymentState',
)
/** The group whose membership the user is buying; '' once the paywall closes. */
export const SetActiveMembershipPlanSignUp = createAction<string>(
  'stripe/SetActiveMembershipPlanSignUp',
)

export const StripeUserUpdated = createAction<StripeUserRecord | null>('stripe/StripeUserUpdated')
export const StripeRemovePaymentMethod = createAction('stripe/StripeRemovePaymentMethod')
export const StripeUserPaymentsLoaded = createAction<Record<string, PaymentRecord>>(
  'stripe/StripeUserPaymentsLoaded',
)
export const StripeIncompletePaymentsLoaded = createAction<Record<string, IncompletePaymentRecord>>(
  'stripe/StripeIncompletePaymentsLoaded',
)

/** An empty account id means that the group has none. */
export const StripeAccountMappingUpdated = createAction<OfCommunity<{accountId: string}>>(
  'stripe/StripeAccountMappingUpdated',
)
export const StripeAccountUpdated = createAction<{accountId: string; account: StripeAccountRecord}>(
  'stripe/StripeAccountUpdated',
)
export const StripePayoutPlacesLoaded = createAction<{
  accountId: string
  places: Record<string, ExternalAccountRecord>
}>('stripe/StripePayoutPlacesLoaded')
export const StripeGroupPaymentsLoaded = createAction<
  OfCommunity<{payments: Record<string, PaymentRecord>}>
>('stripe/StripeGroupPaymentsLoaded')

export const StripeEventPaymentsLoaded = createAction<{
  eventId: string
  payments: Record<string, EventPaymentRecord>
}>('stripe/StripeEventPaymentsLoaded')
export const StripeOneEventPaymentLoaded = createAction<{
  eventId: string
  payment: EventPaymentRecord
  userId: string
}>('stripe/StripeOneEventPaymentLoaded')

export const StripeMembershipStatusLoaded_ForActiveUser = createAction<
  OfCommunity<{membershipStatus: MembershipStatusRecord; userId: string}>
>('stripe/StripeMembershipStatusLoaded_ForActiveUser')
export const StripeMembershipStatusLoaded_ForGroup = createAction<
  OfCommunity<{users: Record<string, MembershipStatusRecord>}>
>('stripe/StripeMembershipStatusLoaded_ForGroup')

/** Null means that the group has no paid membership settings. */
export const StripePaidMembershipSettingsLoaded = createAction<
  OfCommunity<{settings: PaidMembershipSettingsRecord | null}>
>('stripe/StripePaidMembershipSettingsLoaded')

/** By subscription id. */
export const StripeSubscriptionsLoaded_ByActiveUser = createAction<
  Record<string, SubscriptionRecord>
>('stripe/StripeSubscriptionsLoaded_ByActiveUser')
export const StripeSubscriptionsLoaded_ByGroup = createAction<
  OfCommunity<{map: Record<string, SubscriptionRecord>}>
>('stripe/StripeSubscriptionsLoaded_ByGroup')

/** An empty plan id means that no plan is assigned. */
export const StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForActiveUser = createAction<
  OfCommunity<{planId: string; userId: string}>
>('stripe/StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForActiveUser')
export const StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForGroup = createAction<
  OfCommunity<{map: MembershipPlanAssignmentMap}>
>('stripe/StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForGroup')
export const StripeSubscriptionsMembershipPlanRequestsLoaded = createAction<
  OfCommunity<{map: PlanIds}>
>('stripe/StripeSubscriptionsMembershipPlanRequestsLoaded')

/** If `plan` is null, the stored plan is removed. */
export const StripeSubscriptionsMembershipPlanLoaded = createAction<{
  plan: MembershipPlanRecord | null
  planId: string
}>('stripe/StripeSubscriptionsMembershipPlanLoaded')
