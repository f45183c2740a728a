import Building from 'lucide-react-native/icons/building-2'
import CreditCard from 'lucide-react-native/icons/credit-card'
import Landmark from 'lucide-react-native/icons/landmark'
import Pencil from 'lucide-react-native/icons/pencil'
import {StyleSheet, View} from 'react-native'
import {StripeAccountStatus} from '@/model/payments/account/accountRules'
import type {StripeAccountRecord} from '@/model/payments/paymentRecords'
import {capitalizeWords} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {describeExternalAccount, findCapabilityWarning} from './accountDescription'
import {CapabilityNote} from './CapabilityNote'
import {SyncErrorNote} from './SyncErrorNote'
import {type PayoutPagesProps, usePayoutPages} from './usePayoutPages'

type PureNewLinkedBankAccountProps = Omit<PayoutPagesProps, 'resolveOAuthMetadata'> & {
  stripeAccount?: StripeAccountRecord
  stripeAccountStatus?: StripeAccountStatus
}

/** The payout account as one of the settings of a paid membership. */
export function PureNewLinkedBankAccount(props: PureNewLinkedBankAccountProps) {
  const {t} = useTranslation()
  return (
    <View>
      <ZorviTypography role="heading" variant="body1-semibold">
        {t('payments:bankAccount')}
      </ZorviTypography>
      <ZorviTypography
        color={NewPalette.grey[500]}
        style={styles.description}
        variant="body2-regular"
      >
        {t('payments:zorviDepositsEveryFriday')}
      </ZorviTypography>
      <PayoutAccount {...props} />
    </View>
  )
}

const noDetails: StripeAccountRecord = {}

function PayoutAccount({
  stripeAccount = noDetails,
  stripeAccountStatus = StripeAccountStatus.DOES_NOT_EXIST,
  ...pages
}: PureNewLinkedBankAccountProps) {
  const {t} = useTranslation()
  const {connect, isBusy, manage} = usePayoutPages(pages)
  switch (stripeAccountStatus) {
    case StripeAccountStatus.DOES_NOT_EXIST:
      return (
        <NewZorviButton
          IconLeft={Building}
          busy={isBusy}
          label={t('payments:linkBankAccount')}
          mode="outlined"
          onPress={connect}
          size="medium"
          textStyle={styles.capitalized}
        />
      )
    case StripeAccountStatus.ERROR:
      return <SyncErrorNote />
    default:
      return (
        <FadingPressable aria-busy={isBusy} disabled={isBusy} onPress={manage} role="button">
          <NewStripeExternalAccount account={stripeAccount} isBusy={isBusy} />
        </FadingPressable>
      )
  }
}

type NewStripeExternalAccountProps = {account: StripeAccountRecord; isBusy?: boolean}

export function NewStripeExternalAccount({account, isBusy = false}: NewStripeExternalAccountProps) {
  const {t} = useTranslation()
  const externalAccount = describeExternalAccount(account, t('adminSettings:bankAccount'))
  const Icon = externalAccount?.isCard ? CreditCard : Landmark
  return (
    <View>
      {externalAccount ? (
        <View style={styles.box}>
          <Icon color={NewPalette.grey[950]} size={24} />
          <View style={styles.lines}>
            <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
              {externalAccount.number}
            </ZorviTypography>
            <ZorviTypography variant="body1-medium">
              {capitalizeWords(externalAccount.name)}
            </ZorviTypography>
          </View>
          {isBusy ? (
            <Spinner size="small" />
          ) : (
            !findCapabilityWarning(account) && <Pencil color={NewPalette.grey[500]} size={20} />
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
    ...ViewStyles.Row,
    backgroundColor: NewPalette.grey[100],
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 12,
    padding: StyleConstants.SPACING,
  },
  capitalized: {textTransform: 'capitalize'},
  description: {marginBottom: 12, marginTop: 4},
  lines: {flex: 1, gap: 2},
})
