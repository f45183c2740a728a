import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import {t} from '@/translations/translate'

/** The provider's interface for devices, as the local back end serves it. */

type IntentKind = 'payment_intents' | 'setup_intents'

export type Intent = {
  amount?: number
  client_secret: string
  currency?: string
  last_payment_error?: {message?: string} | null
  last_setup_error?: {message?: string} | null
  next_action?: {redirect_to_url?: {url?: string}} | null
  status: string
}

/** Like the provider's own library: what is still processed, or held, counts as done. */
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
  /** A connection that broke leaves open whether the service acted. */
  readonly type: string

  constructor(fields: {code?: string; decline_code?: string; message?: string; type?: string}) {
    super(fields.message ?? '')
    this.name = 'PaymentServiceError'
    this.code = fields.code ?? ''
    this.declineCode = fields.decline_code
    this.type = fields.type ?? 'api_error'
  }
}

const longestWait = 30_000

export const isPaymentServiceAvailable = () => emulatedServicesAddress() !== undefined

const request = async <Answer>(path: string, options?: RequestInit): Promise<Answer> => {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), longestWait)
  try {
    const response = await fetch(`${emulatedServicesAddress()}/v1/${path}`, {
      ...options,
      signal: abort.signal,
    })
    const answer: Answer & {error?: {type?: string}} = await response.json()
    // What went wrong beneath the service comes without a type, and with a code for words.
    if (answer.error && !answer.error.type) {
      throw new PaymentServiceError({message: t('shared:genericErrorTryAgainLater')})
    }
    if (answer.error) throw new PaymentServiceError(answer.error)
    return answer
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

const post = <Answer>(path: string, fields: Record<string, string>) =>
  request<Answer>(path, {
    body: new URLSearchParams(fields).toString(),
    headers: {'Content-Type': 'application/x-www-form-urlencoded'},
    method: 'POST',
  })

/** A secret names its intent: "pi_x_secret_y" belongs to "pi_x". */
const pathOfIntent = (clientSecret: string) => {
  const [id = ''] = clientSecret.split('_secret_')
  const kind: IntentKind = id.startsWith('seti_') ? 'setup_intents' : 'payment_intents'
  return `${kind}/${encodeURIComponent(id)}`
}

export const readIntent = (clientSecret: string) =>
  request<Intent>(`${pathOfIntent(clientSecret)}?client_secret=${encodeURIComponent(clientSecret)}`)

export const confirmIntent = (clientSecret: string, paymentMethodId: string) =>
  post<Intent>(`${pathOfIntent(clientSecret)}/confirm`, {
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
