import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {RolePermissionsForm} from './RolePermissionsForm'

/** Shows which roles have which permissions in the active group. */
export function RolePermissionsScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('adminSettings:permissions')} underline>
      <RolePermissionsForm />
    </TitledScreen>
  )
}
