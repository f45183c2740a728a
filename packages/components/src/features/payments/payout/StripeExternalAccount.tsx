import ChevronRight from 'lucide-react-native/icons/chevron-right'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import CreditCard from 'lucide-react-native/icons/credit-card'
import Landmark from 'lucide-react-native/icons/landmark'
import Pencil from 'lucide-react-native/icons/pencil'
import {StyleSheet, View} from 'react-native'
import type {StripeAccountRecord} from '@/model/payments/paymentRecords'
import {capitalizeWords} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {describeExternalAccount, findCapabilityWarning} from './accountDescription'
import {CapabilityNote} from './CapabilityNote'
import type {PayoutMode} from './usePayoutPages'

type StripeExternalAccountProps = {
  account: StripeAccountRecord
  isBusy?: boolean
  mode?: PayoutMode
}

/** The bank account or debit card that receives a group's payouts, with its status. */
export function StripeExternalAccount({
  account,
  isBusy = false,
  mode = 'adminSettings',
}: StripeExternalAccountProps) {
  const {t} = useTranslation()
  const externalAccount = describeExternalAccount(account, t('adminSettings:bankAccount'))
  const isBoxed = mode === 'eventCreate'
  const Icon = externalAccount?.isCard ? CreditCard : Landmark
  const ActionIcon = isBoxed ? Pencil : ChevronRight
  return (
    <View>
      {externalAccount ? (
        <View style={[styles.row, isBoxed && styles.box]}>
          <Icon color={NewPalette.grey[950]} size={isBoxed ? 32 : 24} />
          <View style={styles.lines}>
            <ZorviTypography variant="body1-medium">
              {isBoxed ? externalAccount.name : capitalizeWords(externalAccount.name)}
            </ZorviTypography>
            <ZorviTypography
              color={isBoxed ? NewPalette.grey[950] : NewPalette.grey[500]}
              variant={isBoxed ? 'body2-semibold' : 'body2-regular'}
            >
              {externalAccount.number}
            </ZorviTypography>
          </View>
          {!isBoxed && !findCapabilityWarning(account) && (
            <CircleCheck color={NewPalette.primary.base} size={24} />
          )}
          {isBusy ? (
            <Spinner size="small" />
          ) : (
            <ActionIcon color={NewPalette.grey[500]} size={20} />
          )}
        </View>
      ) : (
        <Spacer />
      )}
      <CapabilityNote account={account} />
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    backgroundColor: NewPalette.grey[100],
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  lines: {flex: 1, gap: 2},
  row: {...ViewStyles.Row, gap: 12, minHeight: 48},
})
