import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {longestLeaderMessage} from '@/model/payments/membershipRecords'
import {usePaidMembershipSettings} from '@/model/payments/plans/usePaidMembershipSettings'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useDemo} from '@/ui/demo/DemoContext'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {TestId} from '@/ui/testIds/TestId'
import {describeLaunch, findLaunchProblem} from './launchRules'
import type {SaveOperations} from './saveOperations'

type LaunchMembershipProps = SaveOperations & {
  freeTrialNumDays: number
  isSaving: boolean
  /** At least one plan is visible to members. */
  isValid: boolean
  messageValid: boolean
  /** the membership type */
  value: string
}

/** The form's submit button: launches the membership, or updates an active one. */
export function LaunchMembership({
  freeTrialNumDays,
  isSaving,
  isValid,
  messageValid,
  onDraftSave,
  onLaunchMembership,
  onSaveChanges,
  value,
}: LaunchMembershipProps) {
  const {t} = useTranslation()
  const {isDemo, showFeatureDisabledAlert} = useDemo()
  const {account, isKnown} = useLinkedStripeAccount()
  const {active: isActive = false, status} = usePaidMembershipSettings() ?? {}
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isAsking, setIsAsking] = useState(false)

  const problem = findLaunchProblem({
    isAccountLinked: account !== null,
    isActive,
    isMessageValid: messageValid,
    isValid,
  })
  const proceed = () => {
    if (isDemo) showFeatureDisabledAlert()
    else if (problem) {
      const [title, body] = problem
      setAlert([t(title, {maxNumber: longestLeaderMessage}), t(body)])
    } else if (isActive) onSaveChanges()
    else setTimeout(() => setIsAsking(true), 100)
  }
  return (
    <>
      <StickyBottomView>
        <View style={styles.bar}>
          <NewZorviButton
            // Whether a linked account is missing is unknown until it has loaded.
            busy={isSaving || !isKnown || (!isActive && status === 'launching')}
            color={problem ? NewPalette.grey[200] : NewPalette.secondary.base}
            label={t(
              isActive ? 'memberships:updateMembership' : 'memberships:launchPaidMembership',
            )}
            labelColor={problem ? NewPalette.grey[950] : undefined}
            onPress={proceed}
            size="large"
            testID={
              isActive ? TestId.MembershipGroupSettings_Save : TestId.MembershipGroupSettings_Launch
            }
          />
        </View>
      </StickyBottomView>
      <NewZorviDialog
        actions={[
          {
            label: t('memberships:launch'),
            mode: 'outlined',
            onPress: onLaunchMembership,
            testID: TestId.MembershipGroupSettings_LaunchConfirm,
          },
          {label: t('memberships:notYet'), onPress: onDraftSave},
        ]}
        body={t(describeLaunch(value, freeTrialNumDays))}
        onDismiss={() => setIsAsking(false)}
        title={t('memberships:launchPaidMembership')}
        visible={isAsking}
      />
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
    </>
  )
}

const styles = StyleSheet.create({bar: {padding: StyleConstants.SPACING}})
