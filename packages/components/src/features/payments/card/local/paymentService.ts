import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import {t} from '@/translations/translate'

/** Client for the local back end's fake of Stripe's API. */

type IntentKind = 'payment_intents' | 'setup_intents'

export type Intent = {
  amount?: number
  client_secret: string
  currency?: string
  last_payment_error?: {message?: string} | null
  last_setup_error?: {message?: string} | null
  next_action?: {redirect_to_url?: {url?: string}} | null
  /** Set if the card is also charged for later payments. */
  setup_future_usage?: string | null
  status: string
}

/** Like Stripe's SDK, treats processing payments and authorization holds as completed. */
export const isIntentCompleted = ({status}: Intent) =>
  ['processing', 'requires_capture', 'succeeded'].includes(status)

export type CardMethod = {
  card: {brand: string; country: string; exp_month: number; exp_year: number; last4: string}
  id: string
  type: string
}

export class PaymentServiceError extends Error {
  readonly code: string
  readonly declineCode: string | undefined
  /** With "api_connection_error", the request may still have been processed. */
  readonly type: string

  constructor(fields: {code?: string; decline_code?: string; message?: string; type?: string}) {
    super(fields.message ?? '')
    this.name = 'PaymentServiceError'
    this.code = fields.code ?? ''
    this.declineCode = fields.decline_code
    this.type = fields.type ?? 'api_error'
  }
}

const requestTimeout = 30_000

export const isPaymentServiceAvailable = () => emulatedServicesAddress() !== undefined

const request = async <Result>(path: string, options?: RequestInit): Promise<Result> => {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), requestTimeout)
  try {
    const response = await fetch(`${emulatedServicesAddress()}/v1/${path}`, {
      ...options,
      signal: abort.signal,
    })
    const result: Result & {error?: {type?: string}} = await response.json()
    // Errors from outside the fake API have no type, and a code instead of a message.
    if (result.error && !result.error.type) {
      throw new PaymentServiceError({message: t('shared:genericErrorTryAgainLater')})
    }
    if (result.error) throw new PaymentServiceError(result.error)
    return result
  } catch (error) {
    if (error instanceof PaymentServiceError) throw error
    throw new PaymentServiceError({
      message: t('payments:serviceUnreachable'),
      type: 'api_connection_error',
    })
  } finally {
    clearTimeout(timer)
  }
}

const post = <Result>(path: string, fields: Record<string, string>) =>
  request<Result>(path, {
    body: new URLSearchParams(fields).toString(),
    headers: {'Content-Type': 'application/x-www-form-urlencoded'},
    method: 'POST',
  })

/** A client secret contains its intent's id: "pi_x_secret_y" belongs to "pi_x". */
const getIntentPath = (clientSecret: string) => {
  const [id = ''] = clientSecret.split('_secret_')
  const kind: IntentKind = id.startsWith('seti_') ? 'setup_intents' : 'payment_intents'
  return `${kind}/${encodeURIComponent(id)}`
}

export const readIntent = (clientSecret: string) =>
  request<Intent>(
    `${getIntentPath(clientSecret)}?client_secret=${encodeURIComponent(clientSecret)}`,
  )

export const confirmIntent = (clientSecret: string, paymentMethodId: string) =>
  post<Intent>(`${getIntentPath(clientSecret)}/confirm`, {
    client_secret: clientSecret,
    payment_method: paymentMethodId,
  })

export type TypedCard = {cvc: string; expiry: string; number: string}

export const createPaymentMethod = ({cvc, expiry, number}: TypedCard) => {
  const [month = '', year = ''] = expiry.split('/')
  return post<CardMethod>('payment_methods', {
    'card[cvc]': cvc,
    'card[exp_month]': month.trim(),
    'card[exp_year]': `20${year.trim()}`,
    'card[number]': number.replaceAll(' ', ''),
    type: 'card',
  })
}
