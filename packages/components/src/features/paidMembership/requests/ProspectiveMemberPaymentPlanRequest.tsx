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
  /** Only after the request has been answered. */
  onClose?: () => void
  requestedPlanId: string
}

type Answer = 'approve' | 'other' | 'reject'

/** Answers somebody who asks for a plan that admins have to approve. */
export function ProspectiveMemberPaymentPlanRequest({
  requestedPlanId,
  ...request
}: ProspectiveMemberPaymentPlanRequestProps) {
  const {communityId} = request
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const plan = useSelector(selectActiveGroupAllMembershipPlans)[requestedPlanId]
  const {answer, assign, reject} = useAnswers(request)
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
      <View style={styles.answers}>
        <AnswerButton
          color={NewPalette.error.base}
          disabled={answer !== null}
          isBusy={answer === 'reject'}
          label={t('members:reject')}
          onPress={reject}
          testID={TestId.MembershipTierRequest_Reject}
        />
        <AnswerButton
          color={NewPalette.fg}
          disabled={answer !== null}
          isBusy={answer === 'other'}
          label={t('planMembers:other')}
          onPress={() => setIsChoosing(true)}
          testID={TestId.MembershipTierRequest_Other}
        />
        <AnswerButton
          color={NewPalette.primary.dark}
          disabled={answer !== null}
          isBusy={answer === 'approve'}
          label={t('members:approve')}
          onPress={() => assign(requestedPlanId, 'approve')}
          testID={TestId.MembershipTierRequest_Approve}
        />
      </View>
      <MembershipPlanChooserContextualMenu
        onDismiss={() => setIsChoosing(false)}
        onSave={({id = ''}) => {
          // What becomes of it is told on the card.
          setIsChoosing(false)
          assign(id, 'other')
        }}
        selectedPlanId=""
        visible={isChoosing}
      />
    </ZorviCard>
  )
}

const useAnswers = ({
  communityId,
  memberId,
  onClose,
}: Omit<ProspectiveMemberPaymentPlanRequestProps, 'requestedPlanId'>) => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const snackbars = useSnackbarDispatch()
  const [answer, setAnswer] = useState<Answer | null>(null)
  const isAnswering = useRef(false)

  /** As the records tell where no answer arrives. */
  const isAnswered = async (planId?: string) => {
    const read = (area: string) =>
      readLatest(databasePath`/stripe/subscriptions/${area}/${communityId}/${memberId}`)
    const isOpen = (await read('membershipPlanRequests')) !== null
    return !isOpen && (!planId || (await read('membershipPlanAssignments')) === planId)
  }

  const send = async (newAnswer: Answer, name: string, plan: {membershipTierId?: string}) => {
    isAnswering.current = true
    setAnswer(newAnswer)
    try {
      await callAndVerify(
        async () => {
          await FirebaseFunctions().httpsCallable(name)({communityId, memberId, ...plan})
        },
        () => isAnswered(plan.membershipTierId),
      )
      onClose?.()
    } catch (error) {
      logger.logError(error, 'answering a request for a plan', {communityId, memberId})
      const text = t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater')
      snackbars({payload: {text, variant: 'danger'}, type: 'show'})
    } finally {
      isAnswering.current = false
      setAnswer(null)
    }
  }
  return {
    answer,
    assign: (planId: string, newAnswer: Answer) => {
      if (!planId || isAnswering.current) return
      logger.logEvent(AnalyticsEvent.MEMBER_ACCEPT, {memberId, planId})
      void send(newAnswer, 'stripe-setMembershipTier', {membershipTierId: planId})
    },
    reject: () => {
      if (isAnswering.current) return
      logger.logEvent(AnalyticsEvent.MEMBER_IGNORE)
      void send('reject', 'stripe-rejectMembershipTierRequest', {})
    },
  }
}

type AnswerButtonProps = {
  color: string
  disabled: boolean
  isBusy: boolean
  label: string
  onPress: () => void
  testID: string
}

function AnswerButton({color, isBusy, label, ...button}: AnswerButtonProps) {
  return (
    <FadingPressable
      {...button}
      accessibilityLabel={label}
      aria-busy={isBusy}
      role="button"
      style={[styles.answer, button.disabled && !isBusy && styles.disabled]}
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
  answer: {
    alignItems: 'center',
    borderColor: NewPalette.grey[100],
    borderLeftWidth: 1,
    flex: 1,
    justifyContent: 'center',
    marginLeft: -1,
    minHeight: 48,
  },
  answers: {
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
