import Ban from 'lucide-react-native/icons/ban'
import CircleX from 'lucide-react-native/icons/circle-x'
import Heart from 'lucide-react-native/icons/heart'
import Landmark from 'lucide-react-native/icons/landmark'
import Pencil from 'lucide-react-native/icons/pencil'
import User from 'lucide-react-native/icons/user'
import {Fragment, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {ZorviTextListItem, type ZorviTextListItemProps} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {TestId} from '@/ui/testIds/TestId'
import {describeRestoredPlan, type findPossibleActions} from './membershipSummary'

/** Which confirmation dialog is open, or whether the error of the last action is shown. */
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

/** Resolves to whether it succeeded, or to the reason why it was rejected. */
export type Operation = () => Promise<TextKey | boolean>

const priceChanged = 'paywall:priceChanged'

type MembershipActionsProps = {
  communityProfile: CommunityProfileRecord | null
  /** The end of the paid period. */
  periodEnd: string
  membershipTier: MembershipPlanRecord | null
  nextMembershipTier: MembershipPlanRecord | null
  onCancelChanges: Operation
  onCancelMembership: Operation
  onChangeMembership: () => void
  onRestoreMembership: Operation
  possibleActions: ReturnType<typeof findPossibleActions>
  /** the plan with which a canceled membership continues, if it is a different one */
  restoredPlan?: MembershipPlanRecord | null
}

/** Actions for the user's own membership. Some need a confirmation. */
export function MembershipActions({periodEnd, possibleActions, ...props}: MembershipActionsProps) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const [uiState, setUiState] = useState<UiState>(IDLE)
  const [isRunning, setIsRunning] = useState(false)
  const [refusal, setRefusal] = useState<TextKey>()
  const hasSupportLevels = props.communityProfile?.donationsDemo

  const run = async (operation: Operation) => {
    setIsRunning(true)
    const outcome = await operation()
    setIsRunning(false)
    setRefusal(typeof outcome === 'string' ? outcome : undefined)
    // If the price has changed, the dialog opens again and shows the new one.
    if (outcome !== priceChanged) setUiState(outcome === true ? IDLE : ERROR)
  }
  /** Props for a row that opens a confirmation dialog, and is busy while its action runs. */
  const withConfirmation = (state: UiState) => ({
    busy: isRunning && uiState === state,
    onPress: () => {
      if (isRunning) return
      setRefusal(undefined)
      setUiState(state)
    },
  })
  const rows: (ZorviTextListItemProps | false)[] = [
    possibleActions.canCancelChanges && {
      Icon: Ban,
      testID: TestId.MyMembership_CancelScheduledChanges,
      title: t('myMembership:cancelChanges'),
      ...withConfirmation(CANCEL_SCHEDULED_CHANGES),
    },
    possibleActions.canRestore && {
      Icon: User,
      testID: TestId.MyMembership_Restore,
      title: t('myMembership:restoreRow'),
      ...withConfirmation(RESTORE_MEMBERSHIP_PRESSED),
    },
    possibleActions.canChangePlan && {
      Icon: hasSupportLevels ? Heart : Pencil,
      onPress: props.onChangeMembership,
      testID: TestId.MyMembership_Change,
      title: t(hasSupportLevels ? 'memberships:changeSupportLevel' : 'memberships:changePlan'),
    },
    {
      Icon: Landmark,
      onPress: () => navigation.goToMyPayments(),
      title: t('myMembership:myPayments'),
    },
    possibleActions.canCancel && {
      Icon: Ban,
      testID: TestId.MyMembership_Cancel,
      title: t('myMembership:cancel'),
      ...withConfirmation(CANCEL_MEMBERSHIP_PRESSED),
    },
  ]
  const dialogProps = {isRunning, onDecline: () => setUiState(IDLE), run, uiState}
  return (
    <>
      <LeaveGuard hasSaveFailed={uiState !== IDLE} hasUnsavedChanges={false} isSaving={isRunning} />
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
      <Confirmation
        {...dialogProps}
        body={t('myMembership:cancelChangesBody', {
          next: props.nextMembershipTier?.name ?? '',
          current: props.membershipTier?.name ?? '',
        })}
        color={NewPalette.error.base}
        label={t('shared:confirm')}
        operation={props.onCancelChanges}
        state={CANCEL_SCHEDULED_CHANGES}
        testID={TestId.MyMembership_CancelConfirm}
        title={t('myMembership:cancelChangesTitle')}
      />
      <Confirmation
        {...dialogProps}
        body={[
          refusal === priceChanged && t(priceChanged),
          t('myMembership:restoreBody'),
          props.restoredPlan && describeRestoredPlan(props.restoredPlan),
        ]
          .filter(Boolean)
          .join('\n\n')}
        color={NewPalette.primary.base}
        label={t('myMembership:restore')}
        operation={props.onRestoreMembership}
        state={RESTORE_MEMBERSHIP_PRESSED}
        testID={TestId.MyMembership_RestoreConfirm}
        title={t('myMembership:restoreTitle')}
      />
      <Confirmation
        {...dialogProps}
        body={t('myMembership:cancelBody', {day: periodEnd})}
        color={NewPalette.error.base}
        label={t('myMembership:cancel')}
        operation={props.onCancelMembership}
        state={CANCEL_MEMBERSHIP_PRESSED}
        testID={TestId.MyMembership_CancelConfirm}
        title={t('myMembership:cancelTitle')}
      />
      <FullScreenToast
        Icon={CircleX}
        // A reason stays until the user dismisses it.
        autoDismiss={refusal === undefined}
        onDismiss={() => setUiState(IDLE)}
        text={t(refusal ?? 'shared:genericErrorShort')}
        visible={uiState === ERROR}
      />
    </>
  )
}

type ConfirmationProps = {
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

/** Hidden while its action runs. The row behind it shows the progress. */
const Confirmation = ({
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
}: ConfirmationProps) => (
  <ZorviDialog
    actions={[
      {label: t('myMembership:notNow'), onPress: onDecline},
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
  rows: {paddingHorizontal: StyleConstants.SPACING},
})
