import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'

export type PlatformPayButtonProps = {
  /** In the smallest currency unit. */
  amount: number
  currency: string
  handlePaymentMethod: (choice: {paymentMethod: PaymentMethodRecord}) => Promise<void>
}
