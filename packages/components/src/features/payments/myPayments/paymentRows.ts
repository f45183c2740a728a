import {type PaymentRecord, PaymentType} from '@/model/payments/paymentRecords'
import {t} from '@/translations/translate'

type Payment = Pick<PaymentRecord, 'communityName' | 'eventName' | 'timestampPayment' | 'type'>

/** What a payment was for. */
export const getPaymentDescription = (
  payment: Payment | null | undefined,
  membershipText: string,
) => {
  if (!payment) return ''
  if (payment.eventName) return payment.eventName
  if (payment.type === PaymentType.GROUP_MEMBERSHIP) return membershipText
  return payment.communityName || t('payments:payment')
}

/** Newest first; payments without a date come last. */
export const sortPayments = <Record extends Payment>(
  payments: Readonly<{[id: string]: Record}> | null,
) =>
  Object.values(payments ?? {}).sort(
    (one, other) => (other.timestampPayment ?? 0) - (one.timestampPayment ?? 0),
  )

/** The invoice, or the receipt if `invoiceUrl` is missing. An empty `invoiceUrl` doesn't fall back. */
export const findInvoiceUrl = ({invoiceUrl, receiptUrl}: PaymentRecord) => invoiceUrl ?? receiptUrl
