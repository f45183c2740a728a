import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {EmailNewsletterSettings} from './EmailNewsletterSettings'

export function EmailSettingsScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('adminSettings:emailNewsletter')}>
      <ZorviScrollView>
        <EmailNewsletterSettings />
      </ZorviScrollView>
    </TitledScreen>
  )
}
