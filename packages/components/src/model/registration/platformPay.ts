import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'

export type PlatformPayButtonProps = {
  /** in the smallest unit of the currency */
  amount: number
  currency: string
  handlePaymentMethod: (choice: {paymentMethod: PaymentMethodRecord}) => Promise<void>
}
