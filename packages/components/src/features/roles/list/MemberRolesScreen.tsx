import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {MemberRoles} from './MemberRoles'

export function MemberRolesScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('roles:title')} underline>
      <MemberRoles />
    </TitledScreen>
  )
}
