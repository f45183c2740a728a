import FileDown from 'lucide-react-native/icons/file-down'
import {StyleSheet, View} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import type {IncompletePaymentRecord, PaymentRecord} from '@/model/payments/paymentRecords'
import {createDateFormat} from '@/model/time/dateFormats'
import {useDeviceTimezone} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {DisputePaymentButton} from './DisputePaymentButton'
import {findInvoiceUrl, getPaymentDescription} from './paymentRows'
import {
  IncompletePaymentIntent,
  PayNowWithServerButton,
  PayNowWithStripeButton,
} from './PayNowButtons'

/** The payment's purpose and amount. */
function PaymentTitle({payment}: {payment: PaymentRecord}) {
  const {i18n, t} = useTranslation()
  const {amountInCents = 0, currency = 'usd'} = payment
  return (
    <View style={styles.line}>
      <ZorviTypography numberOfLines={1} style={styles.title} variant="body1-medium">
        {getPaymentDescription(payment, t('payments:recurringMembership'))}
      </ZorviTypography>
      <View style={styles.rule} />
      <ZorviTypography style={styles.amount} variant="body1-semibold">
        {CurrencyUtils.Format(amountInCents, i18n.language, currency)}
      </ZorviTypography>
    </View>
  )
}

const formatDateTime = createDateFormat({
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
  month: 'short',
  year: 'numeric',
})

/** The group, unless the title names it already, and the time. */
function PaymentDetails({payment}: {payment: PaymentRecord}) {
  const {t} = useTranslation()
  const {communityName = '', timestampPayment = 0} = payment
  const timeZone = useDeviceTimezone()
  const title = getPaymentDescription(payment, t('payments:recurringMembership'))
  const lines = [
    communityName === title ? '' : communityName,
    timestampPayment > 0 && formatDateTime(timestampPayment, timeZone),
  ].filter(Boolean)
  return (
    <View style={styles.details}>
      {lines.map(line => (
        <ZorviTypography color={NewPalette.grey[500]} key={String(line)} variant="body2-regular">
          {line}
        </ZorviTypography>
      ))}
    </View>
  )
}

type RowProps<Payment> = {
  payment: Payment
  /** within its section, starting at 1 */
  position: number
}

/** A completed payment. */
export function PaidPaymentRow({payment, position}: RowProps<PaymentRecord>) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const invoiceUrl = findInvoiceUrl(payment)
  return (
    <View style={styles.row} testID={`${TestId.MyPayments_Payment}-${position}`}>
      <PaymentTitle payment={payment} />
      <View style={styles.line}>
        <PaymentDetails payment={payment} />
        {invoiceUrl ? (
          <FadingPressable
            onPress={() => navigation.goToExternalUri(invoiceUrl, true)}
            role="link"
            style={styles.invoice}
          >
            <FileDown color={NewPalette.fg} size={16} />
            <ZorviTypography variant="body2-regular">{t('payments:invoice')}</ZorviTypography>
          </FadingPressable>
        ) : null}
      </View>
    </View>
  )
}

/** A payment that is still due. */
export function IncompletePaymentRow({payment, position}: RowProps<IncompletePaymentRecord>) {
  const testID = `pay-button-${position}`
  // If an event payment has no intent, the back end creates one and charges the saved card.
  const isChargedByBackEnd = !payment.paymentIntentId && !!payment.eventId
  return (
    <View style={styles.row}>
      <PaymentTitle payment={payment} />
      <PaymentDetails payment={payment} />
      <View style={styles.buttons}>
        <DisputePaymentButton paymentId={payment.id ?? ''} testID={`dispute-button-${position}`} />
        {isChargedByBackEnd ? (
          <PayNowWithServerButton payment={payment} testID={testID} />
        ) : (
          <IncompletePaymentIntent incompletePayment={payment}>
            <PayNowWithStripeButton payment={payment} testID={testID} />
          </IncompletePaymentIntent>
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  amount: {flexShrink: 0},
  buttons: {flexDirection: 'row', flexWrap: 'wrap', gap: 8, justifyContent: 'flex-end'},
  details: {flex: 1},
  invoice: {...ViewStyles.Row, gap: 4},
  line: {...ViewStyles.Row, gap: 8},
  row: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 8,
    marginBottom: 8,
    padding: StyleConstants.SPACING,
  },
  rule: {backgroundColor: NewPalette.grey[200], flex: 1, height: 0.5, minWidth: 8},
  title: {flexShrink: 1},
})
