import ChevronRight from 'lucide-react-native/icons/chevron-right'
import Landmark from 'lucide-react-native/icons/landmark'
import {StyleSheet} from 'react-native'
import {StripeAccountStatus} from '@/model/payments/account/accountRules'
import type {StripeAccountRecord} from '@/model/payments/paymentRecords'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {StripeExternalAccount} from './StripeExternalAccount'
import {SyncErrorNote} from './SyncErrorNote'
import {type PayoutMode, type PayoutPagesProps, usePayoutPages} from './usePayoutPages'

type PureLinkedBankAccountProps = PayoutPagesProps & {
  mode?: PayoutMode
  stripeAccount?: StripeAccountRecord
  stripeAccountStatus?: StripeAccountStatus
}

const noDetails: StripeAccountRecord = {}

export function PureLinkedBankAccount({
  mode = 'adminSettings',
  stripeAccount = noDetails,
  stripeAccountStatus = StripeAccountStatus.DOES_NOT_EXIST,
  ...pages
}: PureLinkedBankAccountProps) {
  const {connect, isBusy, manage} = usePayoutPages({...pages, mode})
  switch (stripeAccountStatus) {
    case StripeAccountStatus.DOES_NOT_EXIST:
      return mode === 'eventCreate' ? (
        <NewZorviButton
          busy={isBusy}
          label={t('events:linkBankAccountAlert.confirmCta')}
          onPress={connect}
        />
      ) : (
        <FadingPressable
          aria-busy={isBusy}
          disabled={isBusy}
          onPress={connect}
          role="button"
          style={styles.card}
        >
          <Landmark color={NewPalette.grey[950]} size={24} />
          <ZorviTypography style={styles.label} variant="body1-medium">
            {t('payments:linkYourAccount')}
          </ZorviTypography>
          {isBusy ? (
            <Spinner size="small" />
          ) : (
            <ChevronRight color={NewPalette.grey[500]} size={20} />
          )}
        </FadingPressable>
      )
    case StripeAccountStatus.ERROR:
      return <SyncErrorNote />
    default:
      return (
        <FadingPressable aria-busy={isBusy} disabled={isBusy} onPress={manage} role="button">
          <StripeExternalAccount account={stripeAccount} isBusy={isBusy} mode={mode} />
        </FadingPressable>
      )
  }
}

const styles = StyleSheet.create({
  card: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 12,
    marginTop: StyleConstants.SPACING,
    minHeight: 64,
    paddingHorizontal: StyleConstants.SPACING,
  },
  label: {flex: 1},
})
