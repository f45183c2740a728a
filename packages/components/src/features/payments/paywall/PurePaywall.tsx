import {type ReactNode, useEffect, useEffectEvent, useRef} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {formatOrdinalDay} from '@/model/payments/dayTexts'
import type {MembershipPlanRecord, SubscriptionRecord} from '@/model/payments/membershipRecords'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {isPaywallBusy, PaywallUiState} from '@/model/payments/PaywallUiState'
import {readPlanTerms} from '@/model/payments/planTerms'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useStripePaymentContext} from '../card/StripePaymentContext'
import {MemberFacingMembershipTier} from '../plans/MemberFacingMembershipTier'
import {useHasJustChanged} from '../useHasJustChanged'
import {usePaywallState} from './PaywallContext'
import {
  decideAction,
  findBillingStart,
  findSelectedPlan,
  findShownPlans,
  isPaymentRequired,
  isFirstMembership,
  PaywallAction,
} from './paywallDecision'
import {PaywallPayment} from './PaywallPayment'
import {PaywallSuccess} from './PaywallSuccess'

const finishTexts = {
  [PaywallAction.CHANGE_SUBSCRIPTION_PRICE]: 'paywall:confirmChange',
  [PaywallAction.FREE_TO_PAID]: 'paywall:upgradeNow',
  [PaywallAction.NONE]: 'paywall:unchanged',
  [PaywallAction.REQUEST_APPROVAL]: 'paywall:requestApproval',
  [PaywallAction.START_SUBSCRIPTION]: 'payments:purchase',
  [PaywallAction.UPGRADE_SUBSCRIPTION]: 'paywall:upgradeNow',
} as const

type PlanOperation = (plan: MembershipPlanRecord) => void
/** `billingStartsAt` is the displayed date. */
type PaidOperation = (plan: MembershipPlanRecord, billingStartsAt: number) => void

type PurePaywallProps = {
  /** the user's current plan */
  activeMembershipTier: MembershipPlanRecord | null
  /** the end of the free trial, 0 without one */
  billingStartTimestampOverride?: number
  communityProfile: CommunityProfileRecord | null
  initialSubscription: SubscriptionRecord | null
  /** One of the user's roles is exempt from paying. */
  isExempt?: boolean
  /** The user's subscriptions have loaded. Nothing can be bought before. */
  isKnown?: boolean
  membershipTiers: readonly MembershipPlanRecord[]
  onBack: () => void
  onCreateSubscription: PaidOperation
  onRequestPlan: PlanOperation
  onUpdateSubscription: PaidOperation
  paymentMethod: PaymentMethodRecord | null
  /** Why a user without a membership is asked to buy one. */
  reason?: TextKey
  roleId?: string
  /** Set while the result of a purchase is unknown after a connection error. */
  unclear?: {isFirst: boolean; onCheck: () => void}
}

/** The first page lists the plans, the second shows the chosen plan and the card. */
export function PurePaywall(props: PurePaywallProps) {
  const {activeMembershipTier, initialSubscription, membershipTiers, onBack, roleId} = props
  const [state] = usePaywallState()
  const {t} = useTranslation()
  const {top} = useSafeAreaInsets()
  const [{addingNewPaymentMethod}] = useStripePaymentContext()
  useResetCardError(props.paymentMethod)

  if (
    state.uiState === PaywallUiState.MEMBERSHIP_SUCCESS ||
    state.uiState === PaywallUiState.REQUEST_PLAN_SUCCESS
  ) {
    return <PaywallSuccess onPress={onBack} uiState={state.uiState} />
  }
  if (props.unclear) return <UnclearNote {...props.unclear} onClose={onBack} />

  const isNotPaying = isFirstMembership(initialSubscription) || initialSubscription?.paused
  if (props.isExempt && isNotPaying) {
    return <ExemptionNote isPaused={initialSubscription?.paused === true} onClose={onBack} />
  }

  const plans = findShownPlans(membershipTiers, roleId)
  const selectedPlan = findSelectedPlan(plans, state.priceId)
  const action = decideAction({
    currentPlan: activeMembershipTier,
    selectedPlan,
    subscription: initialSubscription,
  })
  const needsPayment = isPaymentRequired(selectedPlan, action)
  const billingStartsAt = findBillingStart({
    action,
    currentPlan: activeMembershipTier,
    subscription: initialSubscription,
    trialEnd: props.billingStartTimestampOverride ?? 0,
  })
  const isReview = state.columnIndex === 1
  const isTypingCard = addingNewPaymentMethod && isReview && needsPayment
  return (
    <View style={[styles.sheet, {paddingTop: top}]}>
      <DropShadowScrollView hasBottomBar={!isTypingCard} testID="membership-tier-scrollview">
        <View style={[styles.section, isReview && styles.review]}>
          <ZorviTypography role="heading" variant="title1-semibold">
            {isFirstMembership(initialSubscription)
              ? t('paywall:startMembership')
              : t('paywall:changeMembership')}
          </ZorviTypography>
          {props.reason && !isReview && isFirstMembership(initialSubscription) && (
            <ZorviTypography>{t(props.reason)}</ZorviTypography>
          )}
          {isReview ? (
            <PlanReview {...props} selectedPlan={selectedPlan} />
          ) : (
            <PlanList plans={plans} selectedPlan={selectedPlan} />
          )}
        </View>
        {isReview && needsPayment && (
          <PaywallPayment
            action={action}
            billingStartsAt={billingStartsAt}
            paymentMethod={props.paymentMethod}
            selectedPlan={selectedPlan}
          />
        )}
      </DropShadowScrollView>
      {!isTypingCard && (
        <Buttons
          {...props}
          action={action}
          billingStartsAt={billingStartsAt}
          needsPayment={needsPayment}
          selectedPlan={selectedPlan}
        />
      )}
    </View>
  )
}

/** Replaces the plans for users who don't have to pay. */
function ExemptionNote({isPaused, onClose}: {isPaused: boolean; onClose: () => void}) {
  const {t} = useTranslation()
  return (
    <PaywallNote
      onClose={onClose}
      text={t(isPaused ? 'myMembership:paused' : 'myMembership:exempt')}
      title={t('groupSettings:myMembership')}
    />
  )
}

/** Replaces the plans while the result of a purchase is unknown, to prevent a second one. */
function UnclearNote({
  isFirst,
  onCheck,
  onClose,
}: NonNullable<PurePaywallProps['unclear']> & {onClose: () => void}) {
  const {t} = useTranslation()
  const [{uiState}] = usePaywallState()
  const isBusy = isPaywallBusy(uiState)
  return (
    <PaywallNote
      isBusy={isBusy}
      onClose={onClose}
      text={t(isFirst ? 'payments:paymentUnclear' : 'paywall:changeUnclear')}
      title={t(isFirst ? 'paywall:startMembership' : 'paywall:changeMembership')}
    >
      <NewZorviButton
        busy={isBusy}
        label={t('payments:paymentCheck')}
        onPress={onCheck}
        size="medium"
        style={styles.next}
        testID={TestId.Paywall_Finish}
      />
    </PaywallNote>
  )
}

type PaywallNoteProps = {
  children?: ReactNode
  isBusy?: boolean
  onClose: () => void
  text: string
  title: string
}

function PaywallNote({children, isBusy, onClose, text, title}: PaywallNoteProps) {
  const {t} = useTranslation()
  const {bottom, top} = useSafeAreaInsets()
  const bar = useBottomBar()
  return (
    <View style={[styles.sheet, {paddingTop: top}]}>
      <View style={[styles.section, styles.sheet]}>
        <ZorviTypography role="heading" variant="title1-semibold">
          {title}
        </ZorviTypography>
        <ZorviTypography role="alert">{text}</ZorviTypography>
      </View>
      <View ref={bar} style={[styles.buttons, {paddingBottom: StyleConstants.SPACING + bottom}]}>
        <NewZorviButton
          color={NewPalette.fg}
          disabled={isBusy}
          label={t('shared:close')}
          mode="outlined"
          onPress={onClose}
          size="medium"
          style={styles.back}
          testID={TestId.Paywall_Close}
        />
        {children}
      </View>
    </View>
  )
}

/** Clears the card error when another card is saved. */
const useResetCardError = (paymentMethod: PaymentMethodRecord | null) => {
  const [{uiState}, updateState] = usePaywallState()
  const isRefused = uiState === PaywallUiState.ERROR_PAYMENT_METHOD
  const refusedCard = useRef<PaymentMethodRecord | null>(null)
  const reset = useEffectEvent(() => updateState({uiState: PaywallUiState.IDLE}))
  useEffect(() => {
    if (!isRefused) return
    const isReplaced = refusedCard.current && refusedCard.current !== paymentMethod
    refusedCard.current = isReplaced ? null : paymentMethod
    if (isReplaced) reset()
  }, [isRefused, paymentMethod])
}

type PlanListProps = {
  plans: readonly MembershipPlanRecord[]
  selectedPlan: MembershipPlanRecord | undefined
}

function PlanList({plans, selectedPlan}: PlanListProps) {
  const logger = useLoggingService()
  const [, updateState] = usePaywallState()
  return (
    <View aria-label={t('memberships:membershipTiers')} role="radiogroup" style={styles.plans}>
      {plans.map((plan, index) => (
        <ChoicePressable
          isChosen={plan === selectedPlan}
          key={plan.id ?? index}
          onPress={() => {
            const {id: planId = ''} = plan
            logger.logEvent(AnalyticsEvent.SUBSCRIPTION_CHOOSE_PLAN, {planId})
            updateState({priceId: planId})
          }}
          role="radio"
          testID={`membership-tier-${index + 1}`}
        >
          <MemberFacingMembershipTier plan={plan} selected={plan === selectedPlan} />
        </ChoicePressable>
      ))}
    </View>
  )
}

function PlanReview({
  activeMembershipTier,
  communityProfile,
  initialSubscription,
  selectedPlan,
}: PurePaywallProps & {selectedPlan: MembershipPlanRecord | undefined}) {
  const {t} = useTranslation()
  const isFirst = isFirstMembership(initialSubscription)
  const newPlan = selectedPlan ? (
    <MemberFacingMembershipTier plan={selectedPlan} showPriceOnly={!isFirst} />
  ) : (
    <ZorviTypography role="alert">{t('shared:noLongerThere')}</ZorviTypography>
  )
  if (isFirst) return newPlan
  const hasSupportLevels = communityProfile?.donationsDemo
  return (
    <>
      <ZorviTypography variant="body1-medium">
        {hasSupportLevels ? t('paywall:oldSupportLevel') : t('memberships:oldMembershipTier')}
      </ZorviTypography>
      <MemberFacingMembershipTier plan={activeMembershipTier} showPriceOnly />
      <ZorviTypography variant="body1-medium">
        {hasSupportLevels ? t('paywall:newSupportLevel') : t('memberships:newMembershipTier')}
      </ZorviTypography>
      {newPlan}
    </>
  )
}

type ButtonsProps = PurePaywallProps & {
  action: PaywallAction
  billingStartsAt: number
  needsPayment: boolean
  selectedPlan: MembershipPlanRecord | undefined
}

const blockedStates: readonly PaywallUiState[] = [
  PaywallUiState.ERROR_PRODUCT_ALREADY_PROVISIONED,
  PaywallUiState.ERROR_TESTMODE_USER,
]

function Buttons({
  action,
  billingStartsAt,
  isKnown = true,
  needsPayment,
  selectedPlan,
  ...props
}: ButtonsProps) {
  const logger = useLoggingService()
  const {bottom} = useSafeAreaInsets()
  const [{columnIndex, uiState}, updateState] = usePaywallState()
  const isReview = columnIndex === 1
  const isBusy = isPaywallBusy(uiState)
  const haveTermsJustChanged = useHasJustChanged(
    isReview && selectedPlan
      ? JSON.stringify([readPlanTerms(selectedPlan), formatOrdinalDay(billingStartsAt)])
      : '',
  )
  const bar = useBottomBar()
  const isFree = action === PaywallAction.START_SUBSCRIPTION && !needsPayment

  const finish = () => {
    if (!selectedPlan || action === PaywallAction.NONE) return undefined
    if (action === PaywallAction.START_SUBSCRIPTION) {
      return props.onCreateSubscription(selectedPlan, billingStartsAt)
    }
    if (action === PaywallAction.REQUEST_APPROVAL) return props.onRequestPlan(selectedPlan)
    return props.onUpdateSubscription(selectedPlan, billingStartsAt)
  }
  return (
    <View ref={bar} style={[styles.buttons, {paddingBottom: StyleConstants.SPACING + bottom}]}>
      <NewZorviButton
        color={NewPalette.fg}
        disabled={isBusy}
        label={isReview ? t('shared:back') : t('shared:close')}
        mode="outlined"
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Subscription_Back)
          if (isReview) updateState({columnIndex: 0})
          else props.onBack()
        }}
        size="medium"
        style={styles.back}
        testID={isReview ? undefined : TestId.Paywall_Close}
      />
      {needsPayment && !isReview ? (
        <NewZorviButton
          busy={uiState === PaywallUiState.CREATING_PAYMENT_INTENT}
          label={t('shared:next')}
          onPress={() => {
            logger.logEvent(AnalyticsEvent.Subscription_Next)
            updateState({columnIndex: 1, priceId: selectedPlan?.id ?? ''})
          }}
          size="medium"
          style={styles.next}
          testID={TestId.Paywall_Continue}
        />
      ) : (
        <NewZorviButton
          busy={isBusy || !isKnown}
          disabled={
            haveTermsJustChanged ||
            action === PaywallAction.NONE ||
            (needsPayment && !props.paymentMethod) ||
            blockedStates.includes(uiState)
          }
          key="finish"
          label={isFree ? t('paywall:joinNow') : t(finishTexts[action])}
          onPress={finish}
          size="medium"
          style={styles.next}
          testID={TestId.Paywall_Finish}
        />
      )}
    </View>
  )
}

const {SPACING} = StyleConstants

const styles = StyleSheet.create({
  back: {flex: 1},
  buttons: {
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: StyleSheet.hairlineWidth,
    flexDirection: 'row',
    gap: SPACING,
    padding: SPACING,
  },
  next: {flex: 2},
  plans: {gap: SPACING},
  review: {backgroundColor: NewPalette.grey[100]},
  section: {gap: SPACING, padding: SPACING, paddingTop: 2 * SPACING},
  sheet: {alignSelf: 'center', flex: 1, maxWidth: StyleConstants.BREAKPOINT_XS, width: '100%'},
})
