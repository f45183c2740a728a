import {useTranslation} from '@/translations/useTranslation'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {Spacer} from '@/ui/layout/Spacer'
import {TestId} from '@/ui/testIds/TestId'
import {GroupAdmin} from './GroupAdmin'

/** A group's metrics and links to its settings, for leaders. */
export function GroupAdminScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('adminSettings:title')} underline>
      <DropShadowScrollView testID={TestId.GroupAdmin_ScrollView}>
        <Spacer />
        <GroupAdmin />
      </DropShadowScrollView>
    </TitledScreen>
  )
}
