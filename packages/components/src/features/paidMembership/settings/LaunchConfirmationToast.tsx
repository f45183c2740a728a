import {StyleSheet, View} from 'react-native'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {usePaidMembershipSettings} from '@/model/payments/plans/usePaidMembershipSettings'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton, type NewZorviButtonProps} from '@/ui/buttons/NewZorviButton'
import {useDemo} from '@/ui/demo/DemoContext'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {SaveOperations} from './saveOperations'

type LaunchConfirmationToastProps = SaveOperations & {
  /** At least one plan is visible to members, and the message isn't too long. */
  isValid: boolean
  onDismiss: () => void
  /** Leaves without saving. */
  onGoBack: () => void
  visible: boolean
}

/** Asks a leader who leaves with unsaved changes whether to save them. */
export function LaunchConfirmationToast({
  isValid,
  onDismiss,
  onDraftSave,
  onGoBack,
  onLaunchMembership,
  onSaveChanges,
  visible,
}: LaunchConfirmationToastProps) {
  const {t} = useTranslation()
  const {isDemo, showFeatureDisabledAlert} = useDemo()
  const isReady = useLinkedStripeAccount().account !== null && isValid
  const isActive = usePaidMembershipSettings()?.active === true

  const unlessDemo = (run: () => void) => (isDemo ? showFeatureDisabledAlert : run)
  const buttons: NewZorviButtonProps[] = isActive
    ? [
        {
          color: NewPalette.error.base,
          label: t('shared:discard'),
          mode: 'outlined',
          onPress: onGoBack,
          testID: TestId.MembershipTierEdit_Discard,
        },
        {
          disabled: !isReady,
          label: t('shared:save'),
          onPress: unlessDemo(onSaveChanges),
          testID: TestId.MembershipTierEdit_ConfirmSave,
        },
      ]
    : [
        {
          disabled: !isReady,
          label: t('memberships:proceedToLaunch'),
          mode: 'outlined',
          onPress: unlessDemo(onLaunchMembership),
          testID: TestId.MembershipTierEdit_ProcessToLaunch,
        },
        {
          label: t('events:saveDraft'),
          onPress: onDraftSave,
          testID: TestId.MembershipTierEdit_DraftSave,
        },
      ]
  const title = t(isActive ? 'shared:discardChanges' : 'shared:headsUp')
  return (
    <ZorviContextualMenu
      accessibilityLabel={title}
      detached
      onDismiss={onDismiss}
      visible={visible}
    >
      <View style={styles.content} testID={TestId.MembershipTierEdit_ConfirmationToast_Open}>
        <ZorviTypography color={NewPalette.error.base} role="heading" variant="title2-semibold">
          {title}
        </ZorviTypography>
        <ZorviTypography>
          {t(isActive ? 'memberships:haveNotBeenSavedYet' : 'memberships:notLaunchedYet')}
        </ZorviTypography>
        {buttons.map(button => (
          <NewZorviButton {...button} key={button.label} size="large" />
        ))}
      </View>
    </ZorviContextualMenu>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
