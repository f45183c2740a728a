import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {PrivateMemberInfo} from './PrivateMemberInfo'

export function PrivateMemberInfoScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('adminSettings:privateMemberInfo')} underline>
      <PrivateMemberInfo />
    </TitledScreen>
  )
}
