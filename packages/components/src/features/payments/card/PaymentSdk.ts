import type {ReactNode} from 'react'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

export const PaymentErrorCode = {CANCELED: 'Canceled', FAILED: 'Failed'} as const

/** An error of Stripe's React Native SDK. */
export type PaymentError = {
  code: string
  declineCode?: string
  /** Use `describePaymentError` to show it. */
  localizedMessage?: string
  message: string
  stripeErrorCode?: string
  type?: string
}

/** Whether the connection failed before Stripe checked the card. Card errors have a code or type. */
export const isConnectionError = ({declineCode, stripeErrorCode, type}: PaymentError) =>
  type === 'api_connection_error' || !(declineCode || stripeErrorCode || type)

/** Starts of messages that Stripe's SDK only has in English. The last one, on Android, is for developers. */
const untranslated: Record<string, TextKey> = {
  'Card details not complete': 'payments:cardIncomplete',
  'IOException during API request to Stripe': 'payments:serviceUnreachable',
}

/** The error's message for the user, in their language. */
export const describePaymentError = ({localizedMessage}: PaymentError) => {
  const text = localizedMessage ?? ''
  const start = Object.keys(untranslated).find(message => text.startsWith(message))
  const textKey = start && untranslated[start]
  return textKey ? t(textKey) : text
}

type SdkResult = Promise<{error?: PaymentError}>

/** Whether the intent was already canceled or completed. The card isn't the cause. */
export const hasUnexpectedIntentState = ({stripeErrorCode = ''}: PaymentError) =>
  ['payment_intent_unexpected_state', 'setup_intent_unexpected_state'].includes(stripeErrorCode)

/** Whether the back end can't charge the card because its bank requires authentication by the cardholder. */
export const isAuthenticationRequired = (error: unknown) =>
  Object(Object(error).details).reason === 'authentication-required'

export type PaymentSheetOptions = {
  customerEphemeralKeySecret: string
  customerId: string
  /** where the bank's authentication page redirects to */
  returnUrl: string
} & (
  | {clientSecret: string; kind: 'payment'}
  | {clientSecret: string; kind: 'setup'}
  | {
      amount: number
      currency: string
      kind: 'choice'
      /** Called with the chosen card. If it throws, the sheet shows the error. */
      onChoice: (paymentMethod: PaymentMethodRecord) => Promise<void>
    }
)

/**
 * The payment operations on the device, implemented by Stripe's SDK or a local replacement. They resolve
 * without an error while a payment is still processing: only the back end's records confirm it.
 */
export type PaymentSdk = {
  /** Charges the given card. */
  confirmPayment: (clientSecret: string, paymentMethodId: string) => SdkResult
  /** Saves the given card or, without one, the card entered in the visible form. */
  confirmSetup: (clientSecret: string, paymentMethodId: string) => SdkResult
  /** Confirms the card chosen in a sheet of the kind "choice". */
  confirmSheetChoice: () => SdkResult
  /** Handles redirects from a bank's authentication page. Resolves to false for other links. */
  handleLink: (link: string) => Promise<boolean>
  /** Completes an action that the card's bank requires, such as authentication. */
  handleNextAction: (clientSecret: string, returnUrl?: string) => SdkResult
  preparePaymentSheet: (options: PaymentSheetOptions) => SdkResult
  presentPaymentSheet: () => SdkResult
}

export type PaymentLibraryProviderProps = {
  children: ReactNode
  /** for Apple Pay */
  merchantIdentifier: string
  publishableKey: string
  /** for redirects from the bank's authentication page */
  urlScheme: string
}
