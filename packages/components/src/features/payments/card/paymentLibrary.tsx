import {LocalCardForm} from './local/LocalCardForm'
import {localPaymentSdk} from './local/localPaymentSdk'
import {LocalPaymentWindows} from './local/LocalPaymentWindows'
import type {PaymentLibraryProviderProps, PaymentSdk} from './PaymentSdk'

/** The provider's own library runs on phones only: a browser types and pays with our small part. */
export const paymentSdk = (): PaymentSdk => localPaymentSdk

export const CardForm = () => <LocalCardForm />

export const PaymentLibraryProvider = ({children}: PaymentLibraryProviderProps) => (
  <LocalPaymentWindows>{children}</LocalPaymentWindows>
)
