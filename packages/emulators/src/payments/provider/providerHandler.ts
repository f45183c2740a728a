import type {Database} from '../../database/Database.ts'
import {isValidKey} from '../../database/values.ts'
import {readBody, sendJson} from '../../http.ts'
import type {Exchange, Handler} from '../../http.ts'
import {inDeviceLanguage} from '../../records/readerLanguage.ts'
import type {BilingualText} from '../../records/readerLanguage.ts'
import type {World} from '../../World.ts'
import {
  authenticateIntent,
  confirmIntent,
  createPaymentMethod,
  readIntent,
  readPaymentMethod,
} from './provider.ts'
import type {Intent, PaymentMethod} from './provider.ts'
import {sendProviderPage} from './providerPage.ts'
import {describeRefusal} from './refusalTexts.ts'
import {findTestCard} from './testCards.ts'

const toMethod = ({
  brand,
  country,
  customerId = null,
  expiresMonth,
  expiresYear,
  id,
  last4,
}: Omit<PaymentMethod, 'customerId'> & {customerId?: string | null}) => ({
  card: {brand, country, exp_month: expiresMonth, exp_year: expiresYear, last4},
  customer: customerId,
  id,
  livemode: false,
  object: 'payment_method',
  type: 'card',
})

const toError = (exchange: Exchange, error: NonNullable<Intent['error']>) => ({
  code: error.code,
  decline_code: error.declineCode,
  message: inDeviceLanguage(exchange, describeRefusal(error)),
  type: 'card_error',
})

function toAnswer(exchange: Exchange, intent: Intent) {
  const {origin} = exchange
  const isSetup = intent.amount === undefined
  const pageUrl = `${origin}/payments/authenticate/${intent.id}?client_secret=${intent.secret}`
  return {
    amount: intent.amount,
    client_secret: intent.secret,
    created: Math.floor(intent.createdAt / 1000),
    currency: intent.currency,
    id: intent.id,
    [isSetup ? 'last_setup_error' : 'last_payment_error']: intent.error
      ? toError(exchange, intent.error)
      : null,
    livemode: false,
    next_action:
      intent.status === 'requires_action'
        ? {redirect_to_url: {return_url: null, url: pageUrl}, type: 'redirect_to_url'}
        : null,
    object: isSetup ? 'setup_intent' : 'payment_intent',
    payment_method: intent.paymentMethodId ?? null,
    status: intent.status,
  }
}

const refuse = (exchange: Exchange, status: number, error: Record<string, unknown>) =>
  sendJson(exchange, {error: {type: 'invalid_request_error', ...error}}, status)

/** Only who holds its secret may see or confirm an intent. */
function findIntent(database: Database, id: string, secret: string | null) {
  const intent = isValidKey(id) ? readIntent(database, id) : null
  return intent && intent.secret === secret ? intent : null
}

function addCard(exchange: Exchange, database: Database, form: URLSearchParams) {
  const field = (name: string) => (form.get(`card[${name}]`) ?? '').replaceAll(' ', '')
  const [number, month, year] = [field('number'), Number(field('exp_month')), field('exp_year')]
  const expiresYear = Number(year.length === 2 ? `20${year}` : year)
  const card = findTestCard(number)
  const wrong = (code: string) => refuse(exchange, 402, toError(exchange, {code}))
  if (!card) return wrong('incorrect_number')
  // A card is good until the month after the one that it names.
  if (!(month >= 1 && month <= 12) || !(Date.UTC(expiresYear, month) > Date.now())) {
    return wrong('invalid_expiry_month')
  }
  if (!/^\d{3,4}$/.test(field('cvc'))) {
    return wrong('invalid_cvc')
  }
  const last4 = number.slice(-4)
  return sendJson(
    exchange,
    toMethod(createPaymentMethod(database, {...card, expiresMonth: month, expiresYear, last4})),
  )
}

function confirm(exchange: Exchange, database: Database, intent: Intent, form: URLSearchParams) {
  const paymentMethodId = form.get('payment_method') ?? intent.paymentMethodId ?? ''
  if (!isValidKey(paymentMethodId) || !readPaymentMethod(database, paymentMethodId)) {
    return refuse(exchange, 400, {
      ...toError(exchange, {code: 'parameter_missing'}),
      type: 'invalid_request_error',
    })
  }
  const confirmed = confirmIntent(database, intent, {paymentMethodId})
  const answer = toAnswer(exchange, confirmed)
  return confirmed.error
    ? refuse(exchange, 402, {...toError(exchange, confirmed.error), [answer.object]: answer})
    : sendJson(exchange, answer)
}

/** Where a bank would ask whether it is you who pays. */
function sendBankPage(exchange: Exchange, {status}: Intent, isAnswered: boolean) {
  const say = (...told: BilingualText) => inDeviceLanguage(exchange, told)
  const question = `<p>${say('Sample Bank asks: is it you who pays?', 'サンプル銀行からの確認です。ご本人のお支払いですか？')}</p><form method="post"><button name="answer" value="yes">${say('Complete authentication', '認証する')}</button> <button name="answer" value="no">${say('Fail authentication', '認証しない')}</button></form>`
  const thanks = `<p>${say('Thank you. You can close this page and go back to the app.', 'ありがとうございます。このページを閉じて、アプリに戻ってください。')}</p><script>close()</script>`
  const tooLate = `<p>${say('This payment was canceled. Nothing was charged.', 'このお支払いはキャンセルされました。請求は行われていません。')}</p>`
  return sendProviderPage(
    exchange,
    say('Sample Bank', 'サンプル銀行'),
    status === 'canceled' ? tooLate : isAnswered ? thanks : question,
  )
}

/** The part of the provider's interface that phones and browsers use, and its bank's page. */
export const createProviderHandler =
  ({database}: World): Handler =>
  async exchange => {
    const {path, request, url} = exchange
    const isPost = request.method === 'POST'
    const [, kind, id = '', action] =
      /^\/v1\/(payment_intents|payment_methods|setup_intents)(?:\/(\w+))?(?:\/(confirm))?$/.exec(
        path,
      ) ?? []
    const [, bankIntentId] = /^\/payments\/authenticate\/(\w+)$/.exec(path) ?? []
    if (!kind && !bankIntentId) return false
    const form = isPost ? new URLSearchParams(await readBody(request)) : url.searchParams

    if (isPost && kind === 'payment_methods' && !id) return addCard(exchange, database, form)

    const secret = bankIntentId ? url.searchParams.get('client_secret') : form.get('client_secret')
    const intent = findIntent(database, bankIntentId ?? id, secret)
    if (!intent) {
      return refuse(exchange, 404, {code: 'resource_missing', message: 'No such intent.'})
    }
    if (bankIntentId) {
      if (isPost) authenticateIntent(database, intent, form.get('answer') === 'yes')
      return sendBankPage(exchange, intent, isPost || intent.status !== 'requires_action')
    }
    if (isPost && action) return confirm(exchange, database, intent, form)
    return isPost || action ? false : sendJson(exchange, toAnswer(exchange, intent))
  }
