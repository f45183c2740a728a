import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {WelcomeMessageAdmin} from './WelcomeMessageAdmin'

export function WelcomeMessageAdminScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('adminSettings:welcomeMessage')}>
      <WelcomeMessageAdmin />
    </TitledScreen>
  )
}
