import {View} from 'react-native'
import {BackButton} from '../../../ui/layout/BackButton'
import {MobileHeader} from '../../../ui/layout/MobileHeader'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {useTranslation} from '../../../translations/useTranslation'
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
