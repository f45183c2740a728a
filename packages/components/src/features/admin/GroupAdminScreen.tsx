import {View} from 'react-native'
import {useTranslation} from '../../translations/useTranslation'
import {DropShadowScrollView} from '../../ui/layout/DropShadowScrollView'
import {BackButton} from '../../ui/layout/header/BackButton'
import {MobileHeader} from '../../ui/layout/header/MobileHeader'
import {SharedStyles} from '../../ui/layout/SharedStyles'
import {Spacer} from '../../ui/layout/Spacer'
import {TestId} from '../../ui/testIds/TestId'
import {GroupAdmin} from './GroupAdmin'

/** Where those who lead a group find how it does, and what they can set up. */
export function GroupAdminScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton />} title={t('adminSettings:title')} underline />
      <DropShadowScrollView testID={TestId.GroupAdmin_ScrollView}>
        <Spacer />
        <GroupAdmin />
      </DropShadowScrollView>
    </View>
  )
}
