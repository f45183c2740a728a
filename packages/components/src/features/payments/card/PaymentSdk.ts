import type {ReactNode} from 'react'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'

export const PaymentErrorCode = {CANCELED: 'Canceled', FAILED: 'Failed'} as const

/** A refusal in the provider's own words. */
export type PaymentError = {
  code: string
  declineCode?: string
  /** for the person, in their language */
  localizedMessage?: string
  message: string
  stripeErrorCode?: string
  type?: string
}

/** Whether the line broke before anybody could judge the card: a refusal names its kind. */
export const isConnectionError = ({declineCode, stripeErrorCode, type}: PaymentError) =>
  type === 'api_connection_error' || !(declineCode || stripeErrorCode || type)

type Answer = Promise<{error?: PaymentError}>

/** Whether the payment was given up meanwhile, or went through before: no card is to blame. */
export const hasUnexpectedIntentState = ({stripeErrorCode = ''}: PaymentError) =>
  ['payment_intent_unexpected_state', 'setup_intent_unexpected_state'].includes(stripeErrorCode)

/** Whether the back end may not use the card alone: its bank wants to hear from whoever holds it. */
export const isAuthenticationRequired = (error: unknown) =>
  Object(Object(error).details).reason === 'authentication-required'

export type PaymentSheetOptions = {
  customerEphemeralKeySecret: string
  customerId: string
  /** where a bank's page leads back to */
  returnUrl: string
} & (
  | {clientSecret: string; kind: 'payment'}
  | {clientSecret: string; kind: 'setup'}
  | {
      amount: number
      currency: string
      kind: 'choice'
      /** The person has settled on a card; what fails here fails their choice. */
      onChoice: (paymentMethod: PaymentMethodRecord) => Promise<void>
    }
)

/**
 * What the app asks of the payment provider's part on the device. A payment that the provider still
 * works on counts as one without an error: only the back end's records tell that it was paid.
 */
export type PaymentSdk = {
  /** Charges the given card. */
  confirmPayment: (clientSecret: string, paymentMethodId: string) => Answer
  /** Saves the given card or, without one, the card typed into the form that is on screen. */
  confirmSetup: (clientSecret: string, paymentMethodId: string) => Answer
  /** Settles the choice made in a sheet of the kind "choice". */
  confirmSheetChoice: () => Answer
  /** Whether the link was on its way back from a bank's page, and is dealt with. */
  handleLink: (link: string) => Promise<boolean>
  /** Does what the card's bank still wants, such as an authentication. */
  handleNextAction: (clientSecret: string, returnUrl?: string) => Answer
  preparePaymentSheet: (options: PaymentSheetOptions) => Answer
  presentPaymentSheet: () => Answer
}

export type PaymentLibraryProviderProps = {
  children: ReactNode
  /** for Apple Pay */
  merchantIdentifier: string
  publishableKey: string
  /** brings people back from their bank's page */
  urlScheme: string
}
