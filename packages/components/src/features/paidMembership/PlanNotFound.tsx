import {StyleSheet, View} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useOpenedGroupMembership} from './useOpenedGroupMembership'

/** Whether the group's settings have loaded and don't contain the plan. */
export const useIsPlanMissing = (planId: string) => {
  const {areSettingsKnown, settings} = useOpenedGroupMembership()
  return areSettingsKnown && !settings?.membershipPlans?.[planId]
}

/** Shown for links to a plan that the group doesn't have. */
export function PlanNotFound() {
  const {goToGroupAdmin_PaidMembership} = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={styles.screen}>
      <ZorviTypography align="center" role="heading" variant="title2-semibold">
        {t('memberships:planNotFound')}
      </ZorviTypography>
      <NewZorviButton
        label={t('memberships:membershipTiers')}
        onPress={() => goToGroupAdmin_PaidMembership()}
        size="medium"
      />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {...ViewStyles.Centered, flex: 1, gap: StyleConstants.SPACING, padding: 32},
})
