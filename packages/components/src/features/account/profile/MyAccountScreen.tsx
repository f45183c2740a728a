import Settings from 'lucide-react-native/icons/settings'
import {ScrollView, StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {useLightStatusBar} from '@/ui/layout/header/statusBar'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {UserSettingNotificationBadge} from '../settings/UserSettingNotificationBadge'
import {MyProfileView} from './MyProfileView'

/** The user's profile as others see it, with a link to the settings. */
export function MyAccountScreen() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  useLightStatusBar()
  const {t} = useTranslation()
  return (
    <View style={styles.screen}>
      <ScrollView
        bounces={false}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        testID={TestId.UserProfile_ScrollView}
      >
        <View style={styles.header}>
          <MobileHeader
            left={
              <BackButton
                backgroundColor="#0003"
                color={NewPalette.white}
                size={30}
                testID={TestId.UserProfile_Back}
              />
            }
            right={
              <View>
                <ZorviIconButton
                  Icon={Settings}
                  accessibilityLabel={t('userSettings:mySettings')}
                  backgroundColor="#0003"
                  iconColor={NewPalette.white}
                  onPress={() => {
                    logger.logEvent(AnalyticsEvent.Account_Settings)
                    navigation.goToDeepLink(ZorviLinks.MyAccount_Settings())
                  }}
                  testID={TestId.MyAccount_Settings}
                />
                <UserSettingNotificationBadge />
              </View>
            }
            transparent
          />
        </View>
        <MyProfileView />
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  header: {left: 0, position: 'absolute', right: 0, top: 0, zIndex: 1},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
})
