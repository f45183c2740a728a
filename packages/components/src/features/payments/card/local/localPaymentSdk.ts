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

type Answer = {error?: PaymentError}

const failure = (message: string, type = 'api_error', stripeErrorCode?: string): Answer => ({
  error: {code: PaymentErrorCode.FAILED, localizedMessage: message, message, stripeErrorCode, type},
})

const toAnswer = (error: unknown): Answer => {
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

const finish = async (intent: Intent): Promise<Answer> => {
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

const attempt = async (run: () => Promise<Answer>): Promise<Answer> => {
  if (!isPaymentServiceAvailable()) return failure(t('payments:notAvailableHere'))
  try {
    return await run()
  } catch (error) {
    return toAnswer(error)
  }
}

/** After a lost answer the service may have acted: it is asked before anything is called failed. */
export const confirmWithCard = (clientSecret: string, paymentMethodId: string) =>
  attempt(async () => {
    try {
      return await finish(await confirmIntent(clientSecret, paymentMethodId))
    } catch (error) {
      const isOpen = error instanceof PaymentServiceError && error.type === 'api_connection_error'
      if (!isOpen) throw error
      return await finish(await readIntent(clientSecret))
    }
  })

let sheet: PaymentSheetOptions | undefined
let choice: PaymentMethodRecord | undefined

/** The sheet settles on a card; what happens with it comes with `confirmSheetChoice`. */
export const chooseCard = (card: PaymentMethodRecord) => {
  choice = card
}

/** Cards and payments over the interface that the local back end serves. */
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

  handleNextAction: clientSecret => attempt(async () => finish(await readIntent(clientSecret))),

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
