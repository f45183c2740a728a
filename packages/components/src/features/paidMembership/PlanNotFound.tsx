import {StyleSheet, View} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useOpenedGroupMembership} from './useOpenedGroupMembership'

/** Whether the group is known to have no such plan. */
export const useIsPlanMissing = (planId: string) => {
  const {areSettingsKnown, settings} = useOpenedGroupMembership()
  return areSettingsKnown && !settings?.membershipPlans?.[planId]
}

/** What an address shows whose plan the group doesn't have. */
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
