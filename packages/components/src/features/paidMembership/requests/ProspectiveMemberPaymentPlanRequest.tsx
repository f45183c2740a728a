import {useEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {callAndVerify, readLatest} from '@/model/data/calls/lostResponses'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {databasePath} from '@/model/data/database/databasePath'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {selectActiveGroupAllMembershipPlans} from '@/model/payments/plans/planSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {isJapanese} from '@/translations/isJapanese'
import {textSeparator} from '@/translations/textSeparator'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Spinner} from '@/ui/buttons/Spinner'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MembershipPlanChooserContextualMenu} from '../assignment/MembershipPlanChooserContextualMenu'

type ProspectiveMemberPaymentPlanRequestProps = {
  communityId: string
  memberId: string
  /** Called after the request is approved or rejected. */
  onClose?: () => void
  requestedPlanId: string
}

type Decision = 'approve' | 'other' | 'reject'

/** Lets admins approve or reject a request for a plan, or assign another plan. */
export function ProspectiveMemberPaymentPlanRequest({
  requestedPlanId,
  ...request
}: ProspectiveMemberPaymentPlanRequestProps) {
  const {communityId} = request
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const plan = useSelector(selectActiveGroupAllMembershipPlans)[requestedPlanId]
  const {decision, assign, reject} = useDecision(request)
  const [isChoosing, setIsChoosing] = useState(false)

  useEffect(
    () => dispatch(PaymentsFirebase.PaidMembershipSettingsListener(communityId)),
    [communityId, dispatch],
  )
  useEffect(() => {
    void WarmUpFunction('stripe-rejectMembershipTierRequest', logger)
    void WarmUpFunction('stripe-setMembershipTier', logger)
  }, [logger])
  if (!plan) return null

  return (
    <ZorviCard style={styles.card}>
      <View style={styles.question}>
        <ZorviTypography aria-hidden variant="heading1-semibold">
          ⚠️
        </ZorviTypography>
        <ZorviTypography style={styles.text}>
          {t('planMembers:requestedPlan') + textSeparator()}
          <ZorviTypography variant="body1-semibold">
            {isJapanese() ? `「${plan.name ?? ''}」` : `"${plan.name ?? ''}"`}
          </ZorviTypography>
          {t('planMembers:requestAnswers')}
        </ZorviTypography>
      </View>
      <View style={styles.buttons}>
        <DecisionButton
          color={NewPalette.error.base}
          disabled={decision !== null}
          isBusy={decision === 'reject'}
          label={t('members:reject')}
          onPress={reject}
          testID={TestId.MembershipTierRequest_Reject}
        />
        <DecisionButton
          color={NewPalette.fg}
          disabled={decision !== null}
          isBusy={decision === 'other'}
          label={t('planMembers:other')}
          onPress={() => setIsChoosing(true)}
          testID={TestId.MembershipTierRequest_Other}
        />
        <DecisionButton
          color={NewPalette.primary.base}
          disabled={decision !== null}
          isBusy={decision === 'approve'}
          label={t('members:approve')}
          onPress={() => assign(requestedPlanId, 'approve')}
          testID={TestId.MembershipTierRequest_Approve}
        />
      </View>
      <MembershipPlanChooserContextualMenu
        communityId={communityId}
        onDismiss={() => setIsChoosing(false)}
        onSave={({id = ''}) => {
          // The card shows the progress.
          setIsChoosing(false)
          assign(id, 'other')
        }}
        selectedPlanId=""
        visible={isChoosing}
      />
    </ZorviCard>
  )
}

const useDecision = ({
  communityId,
  memberId,
  onClose,
}: Omit<ProspectiveMemberPaymentPlanRequestProps, 'requestedPlanId'>) => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const snackbars = useSnackbarDispatch()
  const [decision, setDecision] = useState<Decision | null>(null)
  const isSending = useRef(false)

  /** Checks the stored data if the response is lost. */
  const isDecided = async (planId?: string) => {
    const read = (area: string) =>
      readLatest(databasePath`/stripe/subscriptions/${area}/${communityId}/${memberId}`)
    const isOpen = (await read('membershipPlanRequests')) !== null
    return !isOpen && (!planId || (await read('membershipPlanAssignments')) === planId)
  }

  const send = async (newDecision: Decision, name: string, plan: {membershipTierId?: string}) => {
    isSending.current = true
    setDecision(newDecision)
    // Clears the error of an earlier attempt.
    snackbars({type: 'clearFailure'})
    try {
      await callAndVerify(
        async () => {
          await FirebaseFunctions().httpsCallable(name)({communityId, memberId, ...plan})
        },
        () => isDecided(plan.membershipTierId),
      )
      onClose?.()
    } catch (error) {
      logger.logError(error, 'failed to decide on a plan request', {communityId, memberId})
      const text = t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater')
      snackbars({payload: {text, variant: 'danger'}, type: 'show'})
    } finally {
      isSending.current = false
      setDecision(null)
    }
  }
  return {
    decision,
    assign: (planId: string, newDecision: Decision) => {
      if (!planId || isSending.current) return
      logger.logEvent(AnalyticsEvent.MEMBER_ACCEPT, {memberId, planId})
      void send(newDecision, 'stripe-setMembershipTier', {membershipTierId: planId})
    },
    reject: () => {
      if (isSending.current) return
      logger.logEvent(AnalyticsEvent.MEMBER_IGNORE)
      void send('reject', 'stripe-rejectMembershipTierRequest', {})
    },
  }
}

type DecisionButtonProps = {
  color: string
  disabled: boolean
  isBusy: boolean
  label: string
  onPress: () => void
  testID: string
}

function DecisionButton({color, isBusy, label, ...button}: DecisionButtonProps) {
  return (
    <FadingPressable
      {...button}
      accessibilityLabel={label}
      aria-busy={isBusy}
      role="button"
      style={[styles.decision, button.disabled && !isBusy && styles.disabled]}
    >
      {isBusy ? (
        <Spinner color={color} />
      ) : (
        <ZorviTypography color={color} style={styles.label} variant="body2-semibold">
          {label}
        </ZorviTypography>
      )}
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  decision: {
    alignItems: 'center',
    borderColor: NewPalette.grey[100],
    borderLeftWidth: 1,
    flex: 1,
    justifyContent: 'center',
    marginLeft: -1,
    minHeight: 48,
  },
  buttons: {
    borderColor: NewPalette.grey[100],
    borderTopWidth: 1,
    flexDirection: 'row',
    overflow: 'hidden',
  },
  card: {borderRadius: StyleConstants.ROUNDNESS, overflow: 'hidden', padding: 0},
  disabled: {opacity: 0.5},
  label: {textTransform: 'uppercase'},
  question: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  text: {flex: 1},
})
