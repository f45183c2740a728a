import {StyleSheet, View} from 'react-native'
import {useTranslation} from '../../../translations/useTranslation'
import {DropShadowScrollView} from '../../../ui/layout/DropShadowScrollView'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {Spacer} from '../../../ui/layout/Spacer'
import {ZorviContainer} from '../../../ui/layout/ZorviContainer'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {PaymentsFinePrint} from '../money/PaymentsFinePrint'
import {LinkedBankAccount} from './LinkedBankAccount'

export function BankAccountSettingsScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton />} title={t('adminSettings:bankAccount')} />
      <DropShadowScrollView>
        <ZorviContainer maxWidth="xs" style={styles.content}>
          <BankAccountSettings />
        </ZorviContainer>
      </DropShadowScrollView>
    </View>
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
