/*
 * Shows the name of the active group, and for admins a button to the group's settings. Name and
 * admin state are read from the store rather than from CommunityContext, so the header follows the
 * active group there.
 */
import Settings from 'lucide-react-native/icons/settings'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveCommunityProfile} from '@/model/groups/communitiesSelectors'
import {selectActiveUserIsAdminInActiveCommunity} from '@/model/members/memberSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export function GroupSettingsHeader() {
  // The default applies to an undefined name and leaves the heading empty. The profile itself must
  // be an object, since destructuring undefined would throw.
  const {communityName = ''} = useSelector(selectActiveCommunityProfile)
  // GroupSettings uses the same selector for the checklist, so the button and the checklist appear
  // for the same people.
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={styles.row}>
      <ZorviTypography
        role="heading"
        style={styles.name}
        testID={TestId.GroupSettings_CommunityName}
        variant="heading1-bold"
      >
        {communityName}
      </ZorviTypography>
      {isAdmin && (
        <SimpleIconButton
          Icon={Settings}
          accessibilityLabel={t('adminSettings:title')}
          onPress={() => navigation.goToGroupAdmin()}
          size={24}
          testID="admin-settings-button"
        />
      )}
    </View>
  )
}

/**
 * The name takes the free width, so a long one wraps beside the button.
 */
const styles = StyleSheet.create({
  name: {flex: 1},
  row: {
    ...ViewStyles.Row,
    gap: StyleConstants.SPACING,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
  },
})
