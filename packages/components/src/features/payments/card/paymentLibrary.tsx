import {LocalCardForm} from './local/LocalCardForm'
import {localPaymentSdk} from './local/localPaymentSdk'
import {LocalPaymentWindows} from './local/LocalPaymentWindows'
import type {PaymentLibraryProviderProps, PaymentSdk} from './PaymentSdk'

/** Stripe's React Native SDK doesn't support browsers, which use a replacement. */
export const paymentSdk = (): PaymentSdk => localPaymentSdk

export const CardForm = () => <LocalCardForm />

export const PaymentLibraryProvider = ({children}: PaymentLibraryProviderProps) => (
  <LocalPaymentWindows>{children}</LocalPaymentWindows>
)
