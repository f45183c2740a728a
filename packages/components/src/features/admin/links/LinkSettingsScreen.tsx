import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {LinkSettings} from './LinkSettings'

export function LinkSettingsScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('stores:links')}>
      <ZorviScrollView contentContainerStyle={contentStyle} keyboardShouldPersistTaps="handled">
        <LinkSettings />
      </ZorviScrollView>
    </TitledScreen>
  )
}

const contentStyle = {flexGrow: 1, paddingBottom: 100}
