import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {BuildVariant} from '@/config/buildVariants'
import {Hosts} from '@/config/settings'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {selectActiveUserIsZorviSupportTeamMember} from '@/model/auth/settings/userSettingsSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {t} from '@/translations/translate'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {useFullScreenToast} from '@/ui/overlays/useFullScreenToast'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {UserProfileLabel} from './UserProfileLabel'

/** For support staff: the user's id and a link to them in the admin console. */
export function ProfileStaffSection({memberId}: {memberId: string}) {
  const {BUILD_VARIANT} = useZorviConfig()
  const copyText = useCopyText()
  const navigation = useZorviNavigation()
  const showToast = useFullScreenToast()
  const showZorviSupportSection = useSelector(selectActiveUserIsZorviSupportTeamMember)
  if (!showZorviSupportSection && BUILD_VARIANT !== BuildVariant.ALPHA) return null

  const copyId = async () => {
    if (await copyText(memberId)) showToast({icon: 'check-circle', text: t('members:copiedUserId')})
  }
  const openConsole = () =>
    navigation.goToExternalUri(
      `https://${Hosts.webProduction}/admin/user/${encodeURIComponent(memberId)}`,
    )
  return (
    <View style={styles.section}>
      <HorizontalSeparator />
      <UserProfileLabel label={t('members:staffTitle')} />
      <ZorviTypography onPress={copyId} role="button" selectable>
        {t('members:userId', {userId: memberId})}
      </ZorviTypography>
      <NewZorviButton
        label={t('members:staffConsole')}
        mode="outlined"
        onPress={openConsole}
        size="large"
      />
    </View>
  )
}

const styles = StyleSheet.create({section: {gap: StyleConstants.SPACING}})
