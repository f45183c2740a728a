import {View} from 'react-native'
import {useTranslation} from '../../../translations/useTranslation'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {ZorviScrollView} from '../../../ui/layout/ZorviScrollView'
import {LinkSettings} from './LinkSettings'

export function LinkSettingsScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton />} title={t('stores:links')} />
      <ZorviScrollView contentContainerStyle={roomBelow} keyboardShouldPersistTaps="handled">
        <LinkSettings />
      </ZorviScrollView>
    </View>
  )
}

const roomBelow = {flexGrow: 1, paddingBottom: 100}
