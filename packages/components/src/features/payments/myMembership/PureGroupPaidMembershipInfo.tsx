import Ban from 'lucide-react-native/icons/ban'
import CircleX from 'lucide-react-native/icons/circle-x'
import Heart from 'lucide-react-native/icons/heart'
import Landmark from 'lucide-react-native/icons/landmark'
import Pencil from 'lucide-react-native/icons/pencil'
import User from 'lucide-react-native/icons/user'
import {Fragment, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {Spinner} from '../../../ui/buttons/Spinner'
import {ZorviTextListItem, type ZorviTextListItemProps} from '../../../ui/inputs/ZorviTextListItem'
import {HorizontalSeparator} from '../../../ui/layout/HorizontalSeparator'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {FullScreenToast} from '../../../ui/overlays/FullScreenToast'
import {ZorviDialog} from '../../../ui/overlays/ZorviDialog'
import {TestId} from '../../../ui/testIds/TestId'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {addDays} from '../../data/dates'
import type {CommunityProfileRecord} from '../../groups/communityProfileRecord'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {formatEnglishDay, formatEnglishOrdinalDay} from '../englishDates'
import {
  type MembershipPlanRecord,
  PaidMembershipStatus,
  type SubscriptionRecord,
} from '../membershipRecords'
import {SharedMembershipTierUtils} from '../membershipRules'
import {isOneTimeCharge} from '../paywall/paywallDecision'
import {
  type AdditionalLineItem,
  MemberFacingMembershipTier,
} from '../plans/MemberFacingMembershipTier'
import {SupportingMembershipPromo} from '../promotion/SupportingMembershipPromo'
import {describeStatus, findPossibleActions} from './membershipSummary'
import {MyMembershipTexts} from './myMembershipTexts'

/** Which confirmation is open, or that the last thing failed. */
export const MyPaidMembershipUiState = {
  CANCEL_MEMBERSHIP_PRESSED: 'cancelMembership',
  CANCEL_SCHEDULED_CHANGES: 'cancelChanges',
  ERROR: 'error',
  IDLE: 'idle',
  RESTORE_MEMBERSHIP_PRESSED: 'restoreMembership',
} as const
type UiState = (typeof MyPaidMembershipUiState)[keyof typeof MyPaidMembershipUiState]

const {CANCEL_MEMBERSHIP_PRESSED, CANCEL_SCHEDULED_CHANGES, ERROR, IDLE} = MyPaidMembershipUiState
const {RESTORE_MEMBERSHIP_PRESSED} = MyPaidMembershipUiState

/** Answers whether it went well. */
type Operation = () => Promise<boolean>

type PureGroupPaidMembershipInfoProps = {
  canUpgradeMembership: boolean
  communityProfile: CommunityProfileRecord | null
  freeTrialNumDaysRemaining: number
  membershipTier: MembershipPlanRecord | null
  nextMembershipTier: MembershipPlanRecord | null
  onCancelChanges: Operation
  onCancelMembership: Operation
  onChangeMembership: () => void
  onRestoreMembership: Operation
  onStartMembership: () => void
  paidMembershipStatus: PaidMembershipStatus
  subscription: SubscriptionRecord | null
}

const dayAfter = (days: number) => formatEnglishDay(addDays(Date.now(), days))

/** How somebody stands with a group's membership, and what they can do about it. */
export function PureGroupPaidMembershipInfo(props: PureGroupPaidMembershipInfoProps) {
  const {communityProfile, onStartMembership, paidMembershipStatus} = props
  const navigation = useZorviNavigation()
  const {t} = useTranslation()

  if (paidMembershipStatus === PaidMembershipStatus.TRIALING) {
    return (
      <View style={styles.section}>
        <ZorviTypography>
          {MyMembershipTexts.trial(dayAfter(props.freeTrialNumDaysRemaining))}
        </ZorviTypography>
        <NewZorviButton
          label={t('supportingMemberships:seeMembershipOptions')}
          onPress={onStartMembership}
          size="medium"
          testID={TestId.MyMembership_Start}
        />
      </View>
    )
  }
  if (props.canUpgradeMembership) {
    return (
      <SupportingMembershipPromo
        communityId={communityProfile?.communityId ?? ''}
        onDismiss={() => navigation.goBack()}
        onStartMembership={onStartMembership}
      />
    )
  }
  if (paidMembershipStatus === PaidMembershipStatus.UNKNOWN) return <Spinner size="large" />
  if (paidMembershipStatus === PaidMembershipStatus.PAUSED) {
    return (
      <View style={styles.section} testID={TestId.MyMembership_Summary}>
        <ZorviTypography>{MyMembershipTexts.paused}</ZorviTypography>
      </View>
    )
  }
  const hasPlans = Object.keys(communityProfile?.membershipPlans ?? {}).length > 0
  if (communityProfile && !hasPlans && !props.subscription) {
    return (
      <View style={styles.section} testID={TestId.MyMembership_Summary}>
        <ZorviTypography>{t('memberships:noPaidMembership')}</ZorviTypography>
      </View>
    )
  }
  return <Membership {...props} />
}

function Membership(props: PureGroupPaidMembershipInfoProps) {
  const {membershipTier: plan, nextMembershipTier: nextPlan, subscription} = props
  const possible = findPossibleActions({nextPlan, plan, subscription})
  const keyDate = formatEnglishOrdinalDay(subscription?.currentPeriodEndTimestamp ?? 0)
  return (
    <>
      <Summary {...props} isEnding={possible.isEnding} keyDate={keyDate} />
      <Actions {...props} keyDate={keyDate} possible={possible} />
    </>
  )
}

function Summary({
  isEnding,
  keyDate,
  membershipTier: plan,
  nextMembershipTier: nextPlan,
  paidMembershipStatus,
  subscription,
}: PureGroupPaidMembershipInfoProps & {isEnding: boolean; keyDate: string}) {
  const status = describeStatus(paidMembershipStatus, subscription?.cancelAtPeriodEnd ?? false)
  const hasDate = !SharedMembershipTierUtils.IsFree(plan) && !isOneTimeCharge(plan)
  const lines: AdditionalLineItem[] = [
    {color: status.color, label: MyMembershipTexts.status, value: status.label},
  ]
  if (hasDate) {
    const label = isEnding ? MyMembershipTexts.endDate : MyMembershipTexts.nextBilling
    lines.push({label, value: keyDate})
  }
  return (
    <View style={styles.section} testID={TestId.MyMembership_Summary}>
      {status.message !== '' && (
        <ZorviTypography color={NewPalette.error.base}>{status.message}</ZorviTypography>
      )}
      {nextPlan && <Heading text={MyMembershipTexts.currentTier} />}
      <MemberFacingMembershipTier additionalLineItems={lines} plan={plan} showPriceOnly />
      {nextPlan && (
        <>
          <Heading text={MyMembershipTexts.switchingTo} />
          <MemberFacingMembershipTier
            additionalLineItems={[{label: MyMembershipTexts.startDate, value: keyDate}]}
            plan={nextPlan}
            showPriceOnly
          />
        </>
      )}
    </View>
  )
}

const Heading = ({text}: {text: string}) => (
  <ZorviTypography role="heading" style={styles.heading} variant="body2-medium">
    {text}
  </ZorviTypography>
)

type ActionsProps = PureGroupPaidMembershipInfoProps & {
  keyDate: string
  possible: ReturnType<typeof findPossibleActions>
}

function Actions({keyDate, possible, ...props}: ActionsProps) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const [uiState, setUiState] = useState<UiState>(IDLE)
  const [isRunning, setIsRunning] = useState(false)
  const isSupport = props.communityProfile?.donationsDemo

  const run = async (operation: Operation) => {
    setIsRunning(true)
    const isDone = await operation()
    setIsRunning(false)
    setUiState(isDone ? IDLE : ERROR)
  }
  /** A row that asks first, and is busy until its answer is there. */
  const asking = (state: UiState) => ({
    busy: isRunning && uiState === state,
    onPress: () => {
      if (!isRunning) setUiState(state)
    },
  })
  const rows: (ZorviTextListItemProps | false)[] = [
    possible.isChanging && {
      Icon: Ban,
      testID: TestId.MyMembership_CancelScheduledChanges,
      title: MyMembershipTexts.cancelChanges,
      ...asking(CANCEL_SCHEDULED_CHANGES),
    },
    possible.canRestore && {
      Icon: User,
      testID: TestId.MyMembership_Restore,
      title: MyMembershipTexts.restoreRow,
      ...asking(RESTORE_MEMBERSHIP_PRESSED),
    },
    possible.canChangePlan && {
      Icon: isSupport ? Heart : Pencil,
      onPress: props.onChangeMembership,
      testID: TestId.MyMembership_Change,
      title: t(isSupport ? 'memberships:changeSupportLevel' : 'memberships:changePlan'),
    },
    {
      Icon: Landmark,
      onPress: () => navigation.goToMyPayments(),
      title: MyMembershipTexts.myPayments,
    },
    possible.canCancel && {
      Icon: Ban,
      testID: TestId.MyMembership_Cancel,
      title: MyMembershipTexts.cancel,
      ...asking(CANCEL_MEMBERSHIP_PRESSED),
    },
  ]
  const question = {isRunning, onDecline: () => setUiState(IDLE), run, uiState}
  return (
    <>
      <View style={styles.rows}>
        {rows.map(
          row =>
            row && (
              <Fragment key={row.title}>
                <ZorviTextListItem {...row} />
                <HorizontalSeparator />
              </Fragment>
            ),
        )}
      </View>
      <Question
        {...question}
        body={MyMembershipTexts.cancelChangesBody(
          props.nextMembershipTier?.name ?? '',
          props.membershipTier?.name ?? '',
        )}
        color={NewPalette.error.base}
        label={MyMembershipTexts.confirm}
        operation={props.onCancelChanges}
        state={CANCEL_SCHEDULED_CHANGES}
        testID={TestId.MyMembership_CancelConfirm}
        title={MyMembershipTexts.cancelChangesTitle}
      />
      <Question
        {...question}
        body={MyMembershipTexts.restoreBody}
        color={NewPalette.primary.base}
        label={MyMembershipTexts.restore}
        operation={props.onRestoreMembership}
        state={RESTORE_MEMBERSHIP_PRESSED}
        testID={TestId.MyMembership_RestoreConfirm}
        title={MyMembershipTexts.restoreTitle}
      />
      <Question
        {...question}
        body={MyMembershipTexts.cancelBody(keyDate)}
        color={NewPalette.error.base}
        label={MyMembershipTexts.cancel}
        operation={props.onCancelMembership}
        state={CANCEL_MEMBERSHIP_PRESSED}
        testID={TestId.MyMembership_CancelConfirm}
        title={MyMembershipTexts.cancelTitle}
      />
      <FullScreenToast
        Icon={CircleX}
        onDismiss={() => setUiState(IDLE)}
        text={MyMembershipTexts.failed}
        visible={uiState === ERROR}
      />
    </>
  )
}

type QuestionProps = {
  body: string
  color: string
  isRunning: boolean
  label: string
  onDecline: () => void
  operation: Operation
  run: (operation: Operation) => Promise<void>
  state: UiState
  testID: string
  title: string
  uiState: UiState
}

/** Closes with the answer; the row behind it shows how it goes on. */
const Question = ({
  body,
  color,
  isRunning,
  label,
  onDecline,
  operation,
  run,
  state,
  testID,
  title,
  uiState,
}: QuestionProps) => (
  <ZorviDialog
    actions={[
      {label: MyMembershipTexts.notNow, onPress: onDecline},
      {
        backgroundColor: color,
        color: NewPalette.white,
        label,
        onPress: () => void run(operation),
        testID,
      },
    ]}
    body={body}
    dismissable={false}
    title={title}
    visible={uiState === state && !isRunning}
  />
)

const styles = StyleSheet.create({
  heading: {textTransform: 'uppercase'},
  rows: {paddingHorizontal: StyleConstants.SPACING},
  section: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
