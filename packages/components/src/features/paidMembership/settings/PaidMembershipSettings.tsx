import Rocket from 'lucide-react-native/icons/rocket'
import {type ReactNode, useEffect} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewLinkedBankAccount} from '@/features/payments/payout/NewLinkedBankAccount'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {longestLeaderMessage, type MembershipType} from '@/model/payments/membershipRecords'
import {selectActiveGroupActiveMembershipPlansForAmin} from '@/model/payments/plans/planSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {SlowSaveDialog} from '@/ui/forms/SlowSaveDialog'
import {useMarkUnsavedForm} from '@/ui/forms/unsavedForms'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {TestId} from '@/ui/testIds/TestId'
import {MembershipTiersList} from '../planList/MembershipTiersList'
import {LaunchConfirmationToast} from './LaunchConfirmationToast'
import {LaunchMembership} from './LaunchMembership'
import {
  Exemptions,
  LeaderMessageCard,
  MembershipTierType,
  PaidMembershipFreeTrial,
} from './settingsFields'
import {useConfirmLeave} from './useConfirmLeave'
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
  const [isDuesDialogOpen, openDuesDialog, closeDuesDialog] = useZorviDialogState()
  const {dismiss, isAsking, isFromElsewhere, leave, pendingLeave, stay} = useConfirmLeave(guard)
  // Keeps the screen open for the error if the user has lost the permission.
  useMarkUnsavedForm(uiState === PaidMembershipSettingsUiState.SAVE_ERROR)
  if (!values) return <LoadingScreen />

  const {exemptRoleIds, freeTrialNumDays, leaderMessage, membershipType} = values
  const isValid = plans.some(({userVisible}) => userVisible)
  const messageValid = membershipType === 'required' || leaderMessage.length <= longestLeaderMessage
  const leaveAfter = async (save: () => Promise<boolean>) => {
    if (await save()) leave()
  }
  const operations = {
    onDraftSave: () => void leaveAfter(saveDraft),
    onLaunchMembership: async () => {
      if (!(await launch())) return
      onLaunch()
      leave(launchMessageTime)
    },
    onSaveChanges: () => (newDues.length ? openDuesDialog() : void leaveAfter(saveChanges)),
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
            <MembershipTiersList allTiers={plans} hasUnsavedSettings={guard.hasUnsavedChanges} />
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
      <LaunchConfirmationToast
        {...operations}
        isValid={isValid && messageValid}
        onDismiss={dismiss}
        onGoBack={leave}
        onStay={stay}
        visible={isAsking}
      />
      {pendingLeave && <SlowSaveDialog attempt={pendingLeave} onLeave={leave} />}
      <NewZorviDialog
        actions={[
          {
            label: t('memberships:updateMembership'),
            mode: 'outlined',
            onPress: () => void leaveAfter(saveChanges),
            testID: TestId.MembershipGroupSettings_LaunchConfirm,
          },
          {label: t('shared:cancel')},
        ]}
        body={newDues.join('\n\n')}
        isAboveModals={isFromElsewhere}
        onDismiss={closeDuesDialog}
        title={t('memberships:duesRequired')}
        visible={isDuesDialogOpen}
      />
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
