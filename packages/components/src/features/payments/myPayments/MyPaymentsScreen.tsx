import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {MyPayments} from './MyPayments'

export function MyPaymentsScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('userSettings:myPayments')}>
      <ZorviContainer maxWidth="xs">
        <MyPayments />
      </ZorviContainer>
    </TitledScreen>
  )
}
