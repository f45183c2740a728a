import {useQueryClient} from '@tanstack/react-query'
import {isEqual} from 'es-toolkit/predicate/isEqual'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useEffect, useEffectEvent, useLayoutEffect, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {isResponseLost} from '@/model/data/calls/lostResponses'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {getErrorCode} from '@/model/data/getErrorCode'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {
  type CommunitiesRootState,
  selectAllCommunityProfiles,
  selectCommunityMember,
} from '@/model/groups/communitiesSelectors'
import {CommunityStateQueryKey, useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {withRemainingFee} from '@/model/payments/initiationFee'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {ResolvePaidMembershipStatus} from '@/model/payments/membershipRules'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {PaywallUiState} from '@/model/payments/PaywallUiState'
import {readPlanTerms} from '@/model/payments/planTerms'
import {selectGroupPaymentPlans, selectUserGroupPlan} from '@/model/payments/plans/planSelectors'
import {
  type PaymentsRootState,
  selectStripeUser,
  selectStripeUserPaymentMethod,
  selectUserGroupSubscription,
  selectUserMembershipStatus,
  selectUserSubscriptionsLoaded,
} from '@/model/payments/stripeSelectors'
import {refetchCommunityState} from '@/model/roles/roleQueries'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {TestId} from '@/ui/testIds/TestId'
import {useStripeSdk} from '../card/useStripeSdk'
import {usePaywallState} from './PaywallContext'
import {getPaywallReason} from './paywallRules'
import {PurePaywall} from './PurePaywall'
import {isFirstMembership} from './paywallDecision'
import {
  changeSubscriptionPrice,
  createSubscription,
  isOnPlan,
  fetchIsOnPlan,
} from './subscriptionCalls'

type PaywallProps = {
  communityId: string
  inviteId?: string
  /** Called after a purchase, even if the sheet has unmounted. */
  onComplete?: () => void
  onDismiss: () => void
  /** Closes the sheet without calling its `onDismiss`. */
  onEnd: () => void
  /** Shows only plans that grant this role. */
  roleId?: string
}

const usePaywallData = (communityId: string) => {
  const communityProfile = useSelector(
    (state: CommunitiesRootState) => selectAllCommunityProfiles(state)[communityId] ?? null,
  )
  const userId = useSelector(selectActiveUserId)
  const member = useSelector((state: CommunitiesRootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const membership = useSelector((state: PaymentsRootState) =>
    selectUserMembershipStatus(state, communityId),
  )
  const stripeUser = useSelector(selectStripeUser)
  const {data: communityState} = useCommunityStateQuery({communityId, enabled: userId !== ''})
  const ownMembership = useSelector(
    (state: PaymentsRootState) => ({
      plan: selectUserGroupPlan(state, communityId),
      subscription: selectUserGroupSubscription(state, communityId),
    }),
    (one, other) => one.plan === other.plan && one.subscription === other.subscription,
  )
  return {
    billingStartTimestampOverride: CommunityProfileUtils.FreeTrialEndTimestamp({
      communityProfile,
      member,
      membership,
      stripeUser,
    }),
    communityProfile,
    ownMembership,
    isExempt: communityState?.roleBenefits?.paidMembershipExempt ?? false,
    // Includes the user's roles, which may exempt them from paying.
    isKnown:
      useSelector(selectUserSubscriptionsLoaded) && (userId === '' || communityState !== undefined),
    membershipTiers: useSelector((state: PaymentsRootState) =>
      selectGroupPaymentPlans(state, communityId),
    ),
    paymentMethod: useSelector(selectStripeUserPaymentMethod),
    reason: getPaywallReason(communityProfile, ResolvePaidMembershipStatus(membership)),
    userId,
  }
}

const frozenStates: readonly PaywallUiState[] = [
  PaywallUiState.BUSY,
  PaywallUiState.MEMBERSHIP_SUCCESS,
]

/** Sells a group's plans, moves a subscription to another one, or asks the admins for one. */
export function Paywall({
  communityId,
  inviteId,
  onComplete,
  onDismiss,
  onEnd,
  roleId,
}: PaywallProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const dispatchSnackbar = useSnackbarDispatch()
  const {t} = useTranslation()
  const {handleNextAction} = useStripeSdk()
  const [{uiState}, updateState] = usePaywallState()
  const {ownMembership, userId, ...data} = usePaywallData(communityId)

  /** The plan of a purchase or change whose result is unknown. */
  const [unclearPlan, setUnclearPlan] = useState<MembershipPlanRecord | null>(null)
  // Keeps the previous membership on screen during a purchase and while the success message shows.
  const [shownMembership, setShownMembership] = useState(ownMembership)
  if (!frozenStates.includes(uiState) && !unclearPlan && shownMembership !== ownMembership)
    setShownMembership(ownMembership)

  const latestData = useRef(data)
  useLayoutEffect(() => {
    latestData.current = data
  })
  /** Why the back end has canceled a purchase since it began; undefined if its terms are unchanged. */
  const findCancelReason = (
    plan: MembershipPlanRecord,
    billingStartsAt: number,
  ): TextKey | undefined => {
    const {billingStartTimestampOverride, membershipTiers} = latestData.current
    const shownPlan = membershipTiers.find(({id}) => id === plan.id)
    if (!shownPlan) return 'shared:noLongerThere'
    const isOutdated =
      !isEqual(readPlanTerms(shownPlan), readPlanTerms(plan)) ||
      (billingStartsAt === 0 && billingStartTimestampOverride > Date.now())
    return isOutdated ? 'paywall:priceChanged' : undefined
  }

  useEffect(() => void WarmUpFunction('stripe-createSubscription', logger), [logger])
  useEffect(() => {
    dispatch(PaymentsFirebase.StripeSubscriptionsListener_ForActiveUser(userId))
  }, [dispatch, userId])

  const runAfter = (delay: number, run: () => void) =>
    setTimeout(run, ANIMATIONS_DISABLED ? 0 : delay)
  const close = () => setTimeout(onDismiss, 100)
  const showFailure = (error: unknown, header: TextKey, text: TextKey, defaultReason?: TextKey) => {
    // The user has bought it on another device.
    const isAlreadyBought = getErrorCode(error) === 'already-exists'
    const reason = isAlreadyBought
      ? 'memberships:heldAlready'
      : (refusalKey(error) ?? defaultReason)
    // A connection error isn't the card's fault.
    const advice = isResponseLost(error) ? 'shared:contactToSupport' : text
    // The user's roles may have changed while the sheet was open.
    if (reason) {
      void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
    }
    dispatchSnackbar({
      payload: {
        Icon: CircleAlert,
        header: reason ? undefined : t(header),
        position: 'top',
        testID: TestId.Paywall_ErrorToast,
        text: t(reason ?? advice),
        variant: 'danger',
      },
      type: 'show',
    })
  }
  /** Starts an attempt, and removes the error message of the previous one. */
  const begin = (state: PaywallUiState) => {
    dispatchSnackbar({type: 'clear'})
    updateState({uiState: state})
  }

  const complete = () => {
    updateState({uiState: PaywallUiState.MEMBERSHIP_SUCCESS})
    if (!onComplete) {
      runAfter(4000, close)
      return
    }
    runAfter(2000, () => {
      onEnd()
      onComplete()
      refetchCommunityState(queryClient, communityId)
    })
  }

  /** Shows that the result is unknown, until the subscription's record arrives. */
  const showUnclear = (plan: MembershipPlanRecord) => {
    setUnclearPlan(plan)
    updateState({uiState: PaywallUiState.IDLE})
  }
  const isFirst = isFirstMembership(shownMembership.subscription)
  const isConfirmed = unclearPlan !== null && isOnPlan(ownMembership.subscription, unclearPlan)
  const finish = () => {
    if (isFirst) complete()
    else close()
  }
  const finishIfIdle = useEffectEvent(() => {
    if (uiState === PaywallUiState.IDLE) finish()
  })
  useEffect(() => {
    if (isConfirmed) finishIfIdle()
  }, [isConfirmed, uiState])
  const checkResult = async (plan: MembershipPlanRecord) => {
    begin(PaywallUiState.BUSY)
    const isBought = await fetchIsOnPlan(userId, plan)
    if (isBought) return finish()
    updateState({uiState: PaywallUiState.IDLE})
    if (isBought === undefined) return undefined
    setUnclearPlan(null)
    const header = isFirst ? 'payments:failed' : 'shared:genericErrorShort'
    return showFailure(undefined, header, 'shared:contactToSupport')
  }

  const buy = async (plan: MembershipPlanRecord, billingStartsAt: number) => {
    const planId = plan.id ?? ''
    try {
      if (!communityId || !planId || !userId) throw new Error('missing required param')
      begin(PaywallUiState.BUSY)
      logger.logEvent(AnalyticsEvent.SUBSCRIPTION_PURCHASE_START, {planId})
      const purchase = {billingStartsAt, communityId, inviteId, plan, userId}
      const outcome = await createSubscription({handleNextAction, logger, purchase})
      if (outcome === 'unclear') return showUnclear(plan)
      logger.logEvent(AnalyticsEvent.SUBSCRIPTION_PURCHASE_SUCCESS, {planId})
      complete()
    } catch (error) {
      setUnclearPlan(null)
      logger.logError(error, 'failed to create subscription', {priceId: planId})
      const reason = findCancelReason(plan, billingStartsAt)
      showFailure(error, 'payments:failed', 'payments:paymentMethodError', reason)
      updateState({uiState: PaywallUiState.IDLE})
    }
  }

  const changePlan = async (plan: MembershipPlanRecord, billingStartsAt: number) => {
    const planId = plan.id ?? ''
    const {subscription} = shownMembership
    const {id: subscriptionId = '', priceId = ''} = subscription ?? {}
    try {
      if (!subscription || !subscriptionId || !planId) {
        throw new Error(`subscription or selected plan missing: ${subscriptionId}, ${planId}`)
      }
      logger.logEvent(AnalyticsEvent.Subscription_ChangePriceStart, {
        communityId,
        newTierId: planId,
        oldTierId: priceId,
        subscriptionId,
      })
      begin(PaywallUiState.BUSY)
      const change = {billingStartsAt, communityId, logger, plan, subscription, userId}
      if ((await changeSubscriptionPrice(change)) === 'unclear') return showUnclear(plan)
      close()
    } catch (error) {
      setUnclearPlan(null)
      logger.logError(error, 'cannot change membership tier')
      showFailure(error, 'shared:genericErrorShort', 'payments:paymentMethodError')
      updateState({uiState: PaywallUiState.CHANGE_SUBSCRIPTION_PRICE_ERROR})
    }
  }

  const requestPlan = async ({id: planId}: MembershipPlanRecord) => {
    begin(PaywallUiState.REQUEST_PLAN_STARTED)
    try {
      await writeWhileConnected(() =>
        UserSettingsFirebase.AddProspectiveCommunity({communityId, planId, userId}),
      )
      updateState({uiState: PaywallUiState.REQUEST_PLAN_SUCCESS})
      runAfter(2000, onEnd)
    } catch (error) {
      logger.logError(error, 'Failed to request membership tier', {communityId, planId, userId})
      showFailure(error, 'shared:genericErrorShort', 'shared:contactToSupport')
      updateState({uiState: PaywallUiState.REQUEST_PLAN_ERROR})
    }
  }

  const {plan: currentPlan, subscription: current} = shownMembership
  const withFee = (plan: MembershipPlanRecord) =>
    current && !isFirst ? withRemainingFee(plan, {plan: currentPlan, subscription: current}) : plan
  return (
    <PurePaywall
      {...data}
      activeMembershipTier={currentPlan && withFee(currentPlan)}
      initialSubscription={current}
      membershipTiers={data.membershipTiers.map(withFee)}
      onBack={close}
      onCreateSubscription={buy}
      onRequestPlan={requestPlan}
      onUpdateSubscription={changePlan}
      roleId={roleId}
      unclear={unclearPlan ? {isFirst, onCheck: () => void checkResult(unclearPlan)} : undefined}
    />
  )
}
