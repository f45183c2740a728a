import Award from 'lucide-react-native/icons/award'
import Image from 'lucide-react-native/icons/image'
import Lock from 'lucide-react-native/icons/lock'
import ScrollText from 'lucide-react-native/icons/scroll-text'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {BackButton} from '../../ui/layout/BackButton'
import {DropShadowScrollView} from '../../ui/layout/DropShadowScrollView'
import {GroupSettingsSection} from '../../ui/layout/GroupSettingsSection'
import {MobileHeader} from '../../ui/layout/MobileHeader'
import {SharedStyles} from '../../ui/layout/SharedStyles'
import {StyleConstants} from '../../ui/look/styleConstants'
import {useTranslation} from '../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import {useLoggingService} from '../analytics/LoggingContext'
import {CommunityContext} from '../groups/CommunityContext'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {ZorviLinks} from '../navigation/ZorviLinks'
import {useAppDispatch} from '../store/useAppDispatch'

/** Where those who lead a group find what they can set up. */
export function GroupAdminScreen() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {communityId} = useContext(CommunityContext)
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton />} title={t('adminSettings:title')} />
      <DropShadowScrollView contentContainerStyle={styles.content} testID="GroupAdmin_ScrollView">
        <GroupSettingsSection
          data={[
            {
              Icon: Image,
              description: t('adminSettings:groupAppearanceDescription'),
              onPress: () => navigation.goToGroupAdmin_GroupAppearance(communityId),
              title: t('groupAppearance:screenTitle'),
            },
          ]}
          label={t('screenTitles:groups')}
        />
        <GroupSettingsSection
          data={[
            {
              Icon: ScrollText,
              description: t('waiverCollections:description'),
              onPress: () => {
                logger.logEvent(AnalyticsEvent.GroupAdmin_WaiverCollection)
                dispatch(navigation.goToGroupAdmin_Waiver())
              },
              title: t('waiverCollections:title'),
            },
          ]}
          label={t('adminSettings:memberOnboarding')}
        />
        <GroupSettingsSection
          data={[
            {
              Icon: Lock,
              description: t('adminSettings:permissionsDescription'),
              onPress: () => dispatch(navigation.goToGroupAdmin_Permissions()),
              testID: 'PermissionSettings',
              title: t('adminSettings:permissions'),
            },
            {
              Icon: Award,
              description: t('roles:grantPrivilagesAndAccess'),
              onPress: () => navigation.goToDeepLink(ZorviLinks.GroupAdmin_Roles(communityId)),
              testID: 'MemberRoles_RoleScreen',
              title: t('roles:title'),
            },
          ]}
          label={t('adminSettings:memberManagement')}
        />
      </DropShadowScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING * 2, padding: StyleConstants.SPACING},
})
