import {View} from 'react-native'
import {useTranslation} from '../../../translations/useTranslation'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {ZorviScrollView} from '../../../ui/layout/ZorviScrollView'
import {EmailNewsletterSettings} from './EmailNewsletterSettings'

export function EmailSettingsScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton />} title={t('adminSettings:emailNewsletter')} />
      <ZorviScrollView>
        <EmailNewsletterSettings />
      </ZorviScrollView>
    </View>
  )
}
