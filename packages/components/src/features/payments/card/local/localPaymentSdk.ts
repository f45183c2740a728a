import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {t} from '@/translations/translate'
import {
  type PaymentError,
  PaymentErrorCode,
  type PaymentSdk,
  type PaymentSheetOptions,
} from '../PaymentSdk'
import {
  isPaymentServiceAvailable,
  confirmIntent,
  createPaymentMethod,
  type Intent,
  isIntentCompleted,
  PaymentServiceError,
  readIntent,
} from './paymentService'
import {openPaymentWindow} from './paymentWindows'
import {readTypedCard} from './typedCard'

type Result = {error?: PaymentError}

const failure = (message: string, type = 'api_error', stripeErrorCode?: string): Result => ({
  error: {code: PaymentErrorCode.FAILED, localizedMessage: message, message, stripeErrorCode, type},
})

const toErrorResult = (error: unknown): Result => {
  if (!(error instanceof PaymentServiceError)) return failure(String(error))
  const {code, declineCode, message, type} = error
  return {
    error: {
      code: PaymentErrorCode.FAILED,
      declineCode,
      localizedMessage: message,
      message,
      stripeErrorCode: code,
      type,
    },
  }
}

const completeIntent = async (intent: Intent): Promise<Result> => {
  const pageUrl = intent.next_action?.redirect_to_url?.url
  if (intent.status === 'requires_action' && pageUrl) {
    return openPaymentWindow({clientSecret: intent.client_secret, kind: 'authentication', pageUrl})
  }
  if (isIntentCompleted(intent)) return {}
  if (intent.status === 'canceled') {
    const kind = intent.amount === undefined ? 'setup_intent' : 'payment_intent'
    const message = t('payments:notCompleted')
    return failure(message, 'invalid_request_error', `${kind}_unexpected_state`)
  }
  const error = intent.last_payment_error ?? intent.last_setup_error
  return failure(error?.message ?? t('payments:notCompleted'), 'card_error')
}

const attempt = async (run: () => Promise<Result>): Promise<Result> => {
  if (!isPaymentServiceAvailable()) return failure(t('payments:notAvailableHere'))
  try {
    return await run()
  } catch (error) {
    return toErrorResult(error)
  }
}

/** Confirms an intent. If the response is lost, reads the intent to see whether it was confirmed. */
export const confirmWithCard = (clientSecret: string, paymentMethodId: string) =>
  attempt(async () => {
    try {
      return await completeIntent(await confirmIntent(clientSecret, paymentMethodId))
    } catch (error) {
      const isResponseLost =
        error instanceof PaymentServiceError && error.type === 'api_connection_error'
      if (!isResponseLost) throw error
      return await completeIntent(await readIntent(clientSecret))
    }
  })

let sheet: PaymentSheetOptions | undefined
let choice: PaymentMethodRecord | undefined

/** Stores the card chosen in the sheet for `confirmSheetChoice`. */
export const chooseCard = (card: PaymentMethodRecord) => {
  choice = card
}

/** Replaces Stripe's SDK with calls to the fake Stripe API of the local back end. */
export const localPaymentSdk: PaymentSdk = {
  confirmPayment: confirmWithCard,

  confirmSetup: (clientSecret, paymentMethodId) =>
    attempt(async () => {
      if (paymentMethodId) return confirmWithCard(clientSecret, paymentMethodId)
      const {id} = await createPaymentMethod(readTypedCard())
      return confirmWithCard(clientSecret, id)
    }),

  confirmSheetChoice: () =>
    attempt(async () => {
      if (sheet?.kind !== 'choice' || !choice) return failure(t('payments:noCardChosen'))
      await sheet.onChoice(choice)
      return {}
    }),

  handleLink: async () => false,

  handleNextAction: clientSecret =>
    attempt(async () => completeIntent(await readIntent(clientSecret))),

  preparePaymentSheet: async options => {
    sheet = options
    choice = undefined
    return {}
  },

  presentPaymentSheet: () =>
    attempt(async () =>
      sheet
        ? openPaymentWindow({kind: 'sheet', options: sheet})
        : failure(t('payments:notCompleted')),
    ),
}
