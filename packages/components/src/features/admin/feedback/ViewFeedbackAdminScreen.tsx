import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {ViewFeedbackAdmin} from './ViewFeedbackAdmin'

export function ViewFeedbackAdminScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('adminSettings:viewFeedbackHeader')} underline>
      <ViewFeedbackAdmin />
    </TitledScreen>
  )
}
