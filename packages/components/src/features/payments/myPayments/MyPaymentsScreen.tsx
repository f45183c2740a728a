import {View} from 'react-native'
import {useTranslation} from '../../../translations/useTranslation'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {ZorviContainer} from '../../../ui/layout/ZorviContainer'
import {MyPayments} from './MyPayments'

export function MyPaymentsScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton />} title={t('userSettings:myPayments')} />
      <ZorviContainer maxWidth="xs">
        <MyPayments />
      </ZorviContainer>
    </View>
  )
}
