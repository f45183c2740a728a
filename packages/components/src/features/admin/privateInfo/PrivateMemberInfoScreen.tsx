import {View} from 'react-native'
import {useTranslation} from '../../../translations/useTranslation'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {PrivateMemberInfo} from './PrivateMemberInfo'

export function PrivateMemberInfoScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton />} title={t('adminSettings:privateMemberInfo')} underline />
      <PrivateMemberInfo />
    </View>
  )
}
