import {StyleSheet} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {Spacer} from '@/ui/layout/Spacer'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {PaymentsFinePrint} from '../money/PaymentsFinePrint'
import {LinkedBankAccount} from './LinkedBankAccount'

export function BankAccountSettingsScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('adminSettings:bankAccount')}>
      <DropShadowScrollView>
        <ZorviContainer maxWidth="xs" style={styles.content}>
          <BankAccountSettings />
        </ZorviContainer>
      </DropShadowScrollView>
    </TitledScreen>
  )
}

export const BankAccountSettings = () => (
  <>
    <LinkedBankAccount mode="adminSettings" />
    <Spacer />
    <Spacer />
    <PaymentsFinePrint />
  </>
)

const styles = StyleSheet.create({content: {padding: StyleConstants.SPACING}})
