import {use, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementCommunityImpression} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {NamedCallable} from '@/model/data/calls/callableNames'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {isResponseLost} from '@/model/data/calls/lostResponses'
import {refusalKey} from '@/model/data/calls/refusals'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {UserCanceledMembership} from '@/model/groups/groupsActions'
import {withRemainingFee} from '@/model/payments/initiationFee'
import {
  type MembershipPlanRecord,
  PaidMembershipStatus,
  type SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {
  selectGroupFreeTrialEnd,
  selectUserAssignedPlan,
  selectUserGroupNextPlan,
  selectUserGroupPlan,
} from '@/model/payments/plans/planSelectors'
import {
  type PaymentsRootState,
  selectUserGroupSubscription,
  selectUserMembershipStatus,
  selectUserSubscriptionsLoaded,
} from '@/model/payments/stripeSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {PaywallContextualMenu} from '../paywall/PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from '../paywall/PaywallVisibilityContext'
import {fetchHasSubscription} from '../paywall/subscriptionCalls'
import {useActiveUserPaidMembershipStatus} from '../paywall/useActiveUserPaidMembershipStatus'
import {PureGroupPaidMembershipInfo} from './PureGroupPaidMembershipInfo'

const feedbackDelay = 2000
const context = 'myMembership'

/** The user's membership in the group of CommunityContext, and the paywall for changing it. */
export function MyPaidMembership() {
  const {communityId} = use(CommunityContext)
  return (
    <PaywallVisibilityContextProvider>
      <InternalMyPaidMembership communityId={communityId} />
      <PaywallContextualMenu communityId={communityId} />
    </PaywallVisibilityContextProvider>
  )
}

/** Listens to the user's subscription and its plans. */
const useSubscriptionListeners = (communityId: string, planIds: (string | undefined)[]) => {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  const ids = planIds.join()
  useEffect(() => {
    dispatch(PaymentsFirebase.StripeSubscriptionsListener_ForActiveUser(userId))
  }, [dispatch, userId])
  useEffect(() => {
    void dispatch(IncrementCommunityImpression(communityId, 'MyPaidMembershipScreen'))
    dispatch(
      PaymentsFirebase.StripeSubscriptionsMembershipPlanAssignmentsListener_ForActiveUser(
        communityId,
      ),
    )
  }, [communityId, dispatch])
  useEffect(() => {
    for (const planId of ids.split(',')) {
      dispatch(PaymentsFirebase.StripeSubscriptions_MembershipPlanListener(planId))
    }
  }, [dispatch, ids])
}

function InternalMyPaidMembership({communityId}: {communityId: string}) {
  const {communityProfile} = use(CommunityContext)
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const select =
    <Value,>(selector: (state: PaymentsRootState, communityId: string) => Value) =>
    (state: PaymentsRootState) =>
      selector(state, communityId)
  const subscription = useSelector(select(selectUserGroupSubscription))
  const membership = useSelector(select(selectUserMembershipStatus))
  const paidMembership = useActiveUserPaidMembershipStatus({communityProfile})
  const {onStartMembership} = paidMembership
  const subscriptionId = subscription?.id ?? ''
  const userId = useSelector(selectActiveUserId)
  const areSubscriptionsKnown = useSelector(selectUserSubscriptionsLoaded)
  // Without a subscription, the user's roles decide whether they have to pay.
  const isKnown = areSubscriptionsKnown && (subscription !== null || paidMembership.isKnown)
  // Exempt users who never had a subscription have no stored status.
  const isExempt = paidMembership.isExempt && subscription === null
  const status = isExempt ? PaidMembershipStatus.PAUSED : membership?.status
  useSubscriptionListeners(communityId, [subscription?.priceId, subscription?.nextPeriodPriceId])

  const plan = useSelector(select(selectUserGroupPlan))
  const nextPlan = useSelector(select(selectUserGroupNextPlan))
  const assignedPlan = useSelector(select(selectUserAssignedPlan))
  const withFee = (one: MembershipPlanRecord | null) =>
    one && subscription && withRemainingFee(one, {plan, subscription})
  const restoredPlan = assignedPlan?.id === subscription?.priceId ? null : withFee(assignedPlan)

  const call = async (
    name: NamedCallable,
    failure: string,
    isDone: (stored: SubscriptionRecord) => boolean,
    terms: {tierId?: string} = {},
  ) => {
    try {
      await FirebaseFunctionsCallable({logger, name, payload: {subscriptionId, ...terms}})
      return true
    } catch (error) {
      logger.logError(error, failure)
      const isMatch = (stored: SubscriptionRecord) => stored.id === subscriptionId && isDone(stored)
      if (isResponseLost(error) && (await fetchHasSubscription(userId, isMatch))) return true
      return refusalKey(error) ?? false
    }
  }
  return (
    <PureGroupPaidMembershipInfo
      canUpgradeMembership={paidMembership.canUpgradeMembership}
      communityProfile={communityProfile}
      freeTrialEnd={useSelector(select(selectGroupFreeTrialEnd))}
      membershipTier={withFee(plan)}
      nextMembershipTier={withFee(nextPlan)}
      onCancelChanges={() => {
        logger.logEvent(AnalyticsEvent.Subscription_CancelChanges)
        return call(
          'stripe-cancelSubscriptionSchedule',
          'canceling subscription schedule',
          ({nextPeriodPriceId}) => !nextPeriodPriceId,
        )
      }}
      onCancelMembership={async () => {
        logger.logEvent(AnalyticsEvent.SUBSCRIPTION_CANCEL)
        // Asks for feedback even if canceling fails or the user leaves the screen.
        setTimeout(() => dispatch(UserCanceledMembership(communityId)), feedbackDelay)
        const outcome = await call(
          'stripe-cancelSubscription',
          'cannot cancel subscription',
          ({cancelAtPeriodEnd}) => cancelAtPeriodEnd === true,
        )
        // With a text, the error stays until the user dismisses it. It would otherwise disappear behind the
        // request for feedback, and the user would think that the membership is canceled.
        return outcome || 'shared:genericErrorShort'
      }}
      onChangeMembership={() => {
        logger.logEvent(AnalyticsEvent.Subscription_ChangePriceStart, {context})
        onStartMembership(context)
      }}
      onRestoreMembership={() => {
        logger.logEvent(AnalyticsEvent.SUBSCRIPTION_RESTORED)
        return call(
          'stripe-restoreSubscription',
          'cannot restore subscription',
          ({cancelAtPeriodEnd}) => !cancelAtPeriodEnd,
          {tierId: restoredPlan?.id ?? subscription?.priceId},
        )
      }}
      onStartMembership={() => onStartMembership(context)}
      paidMembershipStatus={(isKnown && status) || PaidMembershipStatus.UNKNOWN}
      restoredPlan={restoredPlan}
      subscription={subscription}
    />
  )
}
