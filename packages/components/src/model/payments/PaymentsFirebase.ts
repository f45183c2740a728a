import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners, type SharedListenerKind} from '@/model/data/database/Listeners'
import type {AppDispatch, AppThunk} from '@/model/store/thunk'
import {
  type MembershipPlanAssignmentMap,
  type MembershipPlanRecord,
  type MembershipStatusRecord,
  PaidMembershipStatus,
  type PaidMembershipSettingsRecord,
  type SubscriptionRecord,
} from './membershipRecords'
import {
  StripeMembershipStatusLoaded_ForActiveUser,
  StripeMembershipStatusLoaded_ForGroup,
  StripePaidMembershipSettingsLoaded,
  StripeSubscriptionsLoaded_ByActiveUser,
  StripeSubscriptionsLoaded_ByGroup,
  StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForActiveUser,
  StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForGroup,
  StripeSubscriptionsMembershipPlanLoaded,
  StripeSubscriptionsMembershipPlanRequestsLoaded,
} from './stripeActions'
import {selectStripeMembershipTiers, type StripeRootState} from './stripeSelectors'

type PlanIds = Record<string, string>

/** Listens to a record below `/stripe/subscriptions`; null means that it doesn't exist. */
const listenTo =
  <Value, State = unknown>(
    kind: SharedListenerKind,
    key: string,
    path: () => string,
    onValue: (value: Value | null, dispatch: AppDispatch, getState: () => State) => void,
  ): AppThunk<void, State> =>
  (dispatch, getState) =>
    attachListener(Listeners, kind, key, () => FirebaseDatabase().ref(path()), {
      value: snapshot => onValue(snapshot.val<Value>(), dispatch, getState),
    })

const noMembership: MembershipStatusRecord = {status: PaidMembershipStatus.NONE}

/** Listeners for a group's membership plans and its members' subscriptions. */
export const PaymentsFirebase = {
  MembershipPlanRequestsListener: (communityId: string) =>
    listenTo<PlanIds>(
      'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLAN_REQUESTS',
      communityId,
      () => databasePath`/stripe/subscriptions/membershipPlanRequests/${communityId}`,
      (map, dispatch) =>
        dispatch(StripeSubscriptionsMembershipPlanRequestsLoaded({communityId, map: map ?? {}})),
    ),

  PaidMembershipSettingsListener: (communityId: string) =>
    listenTo<PaidMembershipSettingsRecord>(
      'STRIPE_SUBSCRIPTIONS_PAID_MEMBERSHIP_SETTINGS',
      communityId,
      () => databasePath`/stripe/subscriptions/groupSettings/${communityId}`,
      (settings, dispatch) => dispatch(StripePaidMembershipSettingsLoaded({communityId, settings})),
    ),

  /**
   * Without a membership, stores the status "none", to distinguish it from a status that isn't
   * loaded.
   */
  PaidMembershipStatusListener_ForActiveUser: (communityId: string, userId: string): AppThunk =>
    userId
      ? listenTo<MembershipStatusRecord>(
          'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_STATUS_FOR_ACTIVE_USER',
          communityId,
          () => databasePath`/stripe/subscriptions/membershipStatus/${communityId}/${userId}`,
          (status, dispatch) =>
            dispatch(
              StripeMembershipStatusLoaded_ForActiveUser({
                communityId,
                membershipStatus: status ?? noMembership,
                userId,
              }),
            ),
        )
      : () => undefined,

  PaidMembershipStatusListener_ForGroup: (communityId: string) =>
    listenTo<Record<string, MembershipStatusRecord>, AuthRootState>(
      'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_STATUS_FOR_GROUP',
      communityId,
      () => databasePath`/stripe/subscriptions/membershipStatus/${communityId}`,
      (statuses, dispatch, getState) => {
        // The group's list has no entries for users without a membership. The current user's
        // screens need an explicit "none" to stop loading.
        const userId = selectActiveUserId(getState())
        const users = {...(userId && {[userId]: noMembership}), ...statuses}
        dispatch(StripeMembershipStatusLoaded_ForGroup({communityId, users}))
      },
    ),

  StripeSubscriptions_MembershipPlanListener: (planId: string) =>
    listenTo<MembershipPlanRecord>(
      'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLANS',
      planId,
      () => databasePath`/stripe/subscriptions/membershipPlans/${planId}`,
      (plan, dispatch) => dispatch(StripeSubscriptionsMembershipPlanLoaded({plan, planId})),
    ),

  /** Also listens to the plans of the subscriptions. */
  StripeSubscriptionsListener_ForActiveUser: (userId: string) =>
    listenTo<Record<string, SubscriptionRecord>>(
      'STRIPE_SUBSCRIPTIONS_FOR_ACTIVE_USER',
      userId,
      () => databasePath`/stripe/subscriptions/byUser/${userId}`,
      (subscriptions, dispatch) => {
        dispatch(StripeSubscriptionsLoaded_ByActiveUser(subscriptions ?? {}))
        for (const {nextPeriodPriceId = '', priceId = ''} of Object.values(subscriptions ?? {})) {
          dispatch(PaymentsFirebase.StripeSubscriptions_MembershipPlanListener(priceId))
          dispatch(PaymentsFirebase.StripeSubscriptions_MembershipPlanListener(nextPeriodPriceId))
        }
      },
    ),

  StripeSubscriptionsListener_ForGroup: (communityId: string) =>
    listenTo<Record<string, SubscriptionRecord>>(
      'STRIPE_SUBSCRIPTIONS_FOR_GROUP',
      communityId,
      () => databasePath`/stripe/subscriptions/byGroup/${communityId}`,
      (map, dispatch) => dispatch(StripeSubscriptionsLoaded_ByGroup({communityId, map: map ?? {}})),
    ),

  /** Also listens to the assigned plan, unless it is loaded. */
  StripeSubscriptionsMembershipPlanAssignmentsListener_ForActiveUser:
    (communityId: string): AppThunk<void, AuthRootState & StripeRootState> =>
    (dispatch, getState) => {
      const userId = selectActiveUserId(getState())
      if (!userId) return
      dispatch(
        listenTo<string>(
          'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLAN_ASSIGNMENTS_FOR_ACTIVE_USER',
          communityId,
          () =>
            databasePath`/stripe/subscriptions/membershipPlanAssignments/${communityId}/${userId}`,
          value => {
            const planId = value ?? ''
            dispatch(
              StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForActiveUser({
                communityId,
                planId,
                userId,
              }),
            )
            if (selectStripeMembershipTiers(getState())[planId]) return
            dispatch(PaymentsFirebase.StripeSubscriptions_MembershipPlanListener(planId))
          },
        ),
      )
    },

  StripeSubscriptionsMembershipPlanAssignmentsListener_ForGroup: (communityId: string) =>
    listenTo<MembershipPlanAssignmentMap>(
      'STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLAN_ASSIGNMENTS_FOR_GROUP',
      communityId,
      () => databasePath`/stripe/subscriptions/membershipPlanAssignments/${communityId}`,
      (map, dispatch) =>
        dispatch(
          StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForGroup({
            communityId,
            map: map ?? {},
          }),
        ),
    ),
}
