import Rocket from 'lucide-react-native/icons/rocket'
import {type ReactNode, useEffect, useRef, useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewLinkedBankAccount} from '@/features/payments/payout/NewLinkedBankAccount'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {longestLeaderMessage, type MembershipType} from '@/model/payments/membershipRecords'
import {selectActiveGroupActiveMembershipPlansForAmin} from '@/model/payments/plans/planSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {TestId} from '@/ui/testIds/TestId'
import {MembershipTiersList} from '../planList/MembershipTiersList'
import {MembershipTiersListUiState} from '../planList/MembershipTiersListUiState'
import {useChangePlan} from '../planList/useChangePlan'
import {LaunchConfirmationToast} from './LaunchConfirmationToast'
import {LaunchMembership} from './LaunchMembership'
import {
  Exemptions,
  LeaderMessageCard,
  MembershipTierType,
  PaidMembershipFreeTrial,
} from './settingsFields'
import {PaidMembershipSettingsUiState, usePaidMembershipForm} from './usePaidMembershipForm'

/** How long the launch message shows before the screen closes, in ms. */
const launchMessageTime = 1000

/** The settings form. `onLaunch` is called after the membership is launched. */
export function PaidMembershipSettings({onLaunch}: {onLaunch: () => void}) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {endUiState, failureKey, form, launch, newDues, saveChanges, saveDraft, uiState} =
    usePaidMembershipForm()
  const plans = useSelector(selectActiveGroupActiveMembershipPlansForAmin)
  const {guard, isSaving, setValue, values} = form

  useEffect(() => void WarmUpFunction('stripe-updatePaidMembershipSettings', logger), [logger])
  const plansChange = useChangePlan()
  const closeScreen = useCloseScreen()
  const [duesQuestion, setDuesQuestion] = useState<'onForm' | 'whileLeaving' | null>(null)
  if (!values) return <LoadingScreen />

  const {exemptRoleIds, freeTrialNumDays, leaderMessage, membershipType} = values
  const isValid = plans.some(({userVisible}) => userVisible)
  const messageValid = leaderMessage.length <= longestLeaderMessage
  const closeAfter = async (save: () => Promise<boolean>) => {
    if (await save()) closeScreen()
  }
  const save = (place: 'onForm' | 'whileLeaving') => {
    if (newDues.length) setDuesQuestion(place)
    else void closeAfter(saveChanges)
  }
  const duesDialog = {
    body: newDues.join('\n\n'),
    onConfirm: () => void closeAfter(saveChanges),
    onDismiss: () => setDuesQuestion(null),
  }
  const operations = {
    onDraftSave: () => void closeAfter(saveDraft),
    onLaunchMembership: async () => {
      if (!(await launch())) return
      onLaunch()
      setTimeout(() => {
        endUiState()
        closeScreen()
      }, launchMessageTime)
    },
    onSaveChanges: () => save('onForm'),
  }
  const changeType = (type: MembershipType) => {
    if (membershipType === 'supporting') setValue('freeTrialNumDays', 0)
    setValue('membershipType', type)
  }
  return (
    <>
      <ZorviScrollView
        keyboardOffset={120}
        keyboardShouldPersistTaps="handled"
        testID="paid-membership-settings-scrollview"
      >
        <ZorviContainer maxWidth="xs">
          <Column>
            <MembershipTierType onChange={changeType} value={membershipType} />
            {membershipType === 'required' ? (
              <PaidMembershipFreeTrial
                onChange={days => setValue('freeTrialNumDays', days)}
                value={freeTrialNumDays}
              />
            ) : (
              <LeaderMessageCard
                messageValid={messageValid}
                onChange={text => setValue('leaderMessage', text)}
                value={leaderMessage}
                visible
              />
            )}
            <HorizontalSeparator size={0} />
            <NewLinkedBankAccount />
            <HorizontalSeparator size={0} />
            <MembershipTiersList allTiers={plans} change={plansChange} />
            <HorizontalSeparator size={0} />
            <Exemptions
              onChange={roleIds => setValue('exemptRoleIds', roleIds)}
              roleIds={exemptRoleIds}
            />
          </Column>
          <View style={styles.end} />
        </ZorviContainer>
      </ZorviScrollView>
      <LaunchMembership
        {...operations}
        freeTrialNumDays={freeTrialNumDays}
        isSaving={isSaving}
        isValid={isValid}
        messageValid={messageValid}
        value={membershipType}
      />
      <LeaveGuard
        hasSaveFailed={plansChange.uiState === MembershipTiersListUiState.SAVE_ERROR}
        hasUnsavedChanges={guard.hasUnsavedChanges}
        isSaving={
          uiState === PaidMembershipSettingsUiState.SAVE_PENDING ||
          uiState === PaidMembershipSettingsUiState.LAUNCHING ||
          // With unsaved settings, the user is asked at once.
          (plansChange.uiState === MembershipTiersListUiState.SAVE_PENDING &&
            !guard.hasUnsavedChanges)
        }
        onAsk={() => setDuesQuestion(null)}
        renderQuestion={({isOpen, leave, stay}) => (
          <>
            <LaunchConfirmationToast
              {...operations}
              isValid={isValid && messageValid}
              onDismiss={stay}
              onGoBack={leave}
              onSaveChanges={() => save('whileLeaving')}
              visible={isOpen && !duesQuestion}
            />
            <DuesDialog
              {...duesDialog}
              onCancel={stay}
              visible={isOpen && duesQuestion === 'whileLeaving'}
            />
          </>
        )}
      />
      <DuesDialog {...duesDialog} visible={duesQuestion === 'onForm'} />
      <FullScreenToast
        Icon={Rocket}
        onDismiss={endUiState}
        subtext={t('memberships:paymentCollectionUnderway')}
        testID={TestId.MembershipGroupSettings_LaunchComplete}
        text={t('memberships:membershipIsLaunching')}
        visible={uiState === PaidMembershipSettingsUiState.LAUNCHING}
      />
      {uiState === PaidMembershipSettingsUiState.SAVE_ERROR && (
        <ZorviAlert onDismiss={endUiState} text={[t('shared:genericErrorShort'), t(failureKey)]} />
      )}
    </>
  )
}

type DuesDialogProps = {
  body: string
  onCancel?: () => void
  onConfirm: () => void
  onDismiss: () => void
  visible: boolean
}

/** Warns a leader whose changes make more people pay. */
function DuesDialog({onCancel, onConfirm, onDismiss, ...dialog}: DuesDialogProps) {
  const {t} = useTranslation()
  const isConfirmed = useRef(false)
  return (
    <NewZorviDialog
      {...dialog}
      actions={[
        {
          label: t('memberships:updateMembership'),
          mode: 'outlined',
          onPress: () => {
            isConfirmed.current = true
            onConfirm()
          },
          testID: TestId.MembershipGroupSettings_LaunchConfirm,
        },
        {label: t('shared:cancel')},
      ]}
      onDismiss={() => {
        onDismiss()
        if (!isConfirmed.current) onCancel?.()
        isConfirmed.current = false
      }}
      title={t('memberships:duesRequired')}
    />
  )
}

/** On wide screens, the form is a card. */
function Column({children}: {children: ReactNode}) {
  const {matchXs} = useContentDimensions()
  return matchXs ? (
    <View style={styles.column}>{children}</View>
  ) : (
    <ZorviCard style={[styles.column, styles.card]}>{children}</ZorviCard>
  )
}

const styles = StyleSheet.create({
  card: {marginTop: StyleConstants.SPACING},
  column: {gap: 1.5 * StyleConstants.SPACING, padding: StyleConstants.SPACING},
  end: {height: Platform.OS === 'web' ? 120 : 200},
})
