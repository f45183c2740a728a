import {StyleSheet} from 'react-native'
import {CodeVersion} from '@/config/CodeVersion'
import {Device} from '@/model/device/device'
import {installLatestUpdate, restartApp} from '@/model/device/restartApp'
import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useAccountTipCounters} from '../accountTips'
import {AddEmailNotification} from '../AddEmailNotification'
import {AddPhoneNumberNotification} from '../AddPhoneNumberNotification'
import {DeveloperSettingsModal} from './DeveloperSettingsModal'
import {UserSettings} from './UserSettings'

/**
 * Milliseconds to wait for the cleared state to be stored. Restarting earlier would restore the old state.
 */
const restartDelay = 1000

export function MySettingsScreen() {
  const {t} = useTranslation()
  useAccountTipCounters()
  return (
    <TitledScreen title={t('userSettings:mySettings')} underline>
      <ZorviScrollView
        contentContainerStyle={styles.content}
        showsVerticalScrollIndicator={false}
        testID={TestId.MyAccount_Scroll}
      >
        <AddPhoneNumberNotification
          tipStyle={styles.tip}
          userInteractionId="UserSettings_PhoneTipImpression"
        />
        <AddEmailNotification
          tipStyle={styles.tip}
          userInteractionId="UserSettings_EmailTipImpression"
        />
        <UserSettings onReset={() => setTimeout(restartApp, restartDelay)} />
        <HorizontalSeparator />
        <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
          {t('shared:version', {version: `${Device.appVersion} (${CodeVersion})`})}
        </ZorviTypography>
      </ZorviScrollView>
      <DeveloperSettingsModal onUpdate={() => void installLatestUpdate()} />
    </TitledScreen>
  )
}

const styles = StyleSheet.create({
  content: {padding: StyleConstants.SPACING},
  tip: {marginBottom: StyleConstants.SPACING},
})
