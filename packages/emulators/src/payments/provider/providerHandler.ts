/*
 * Answers the HTTP requests with which a Stripe client creates cards and reads or confirms
 * intents, and serves the bank page where a user authenticates a payment. The handler matches the
 * path, reads the parameters, and creates a card or looks up an intent by id and client secret.
 * The functions of `provider.ts` then change the stored state, and the result is converted to
 * Stripe's field names. It returns false for a request that it doesn't answer.
 */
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

/**
 * A new card has no customer yet. The default turns that into an explicit null, since JSON leaves
 * out undefined fields.
 */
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

/**
 * A missing amount marks a setup intent, which changes both the object name and the name of the
 * error field. `createdAt` is in milliseconds, while Stripe counts in seconds.
 */
function toStripeIntent(exchange: Exchange, intent: Intent) {
  const {origin} = exchange
  const isSetup = intent.amount === undefined
  // The secret is part of the URL because the bank page looks up the intent with it again.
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
    // Stripe sets this for subscriptions. Its payment sheet then says that the card is charged again.
    setup_future_usage: intent.purpose?.type === 'groupMembership' ? 'off_session' : null,
    status: intent.status,
  }
}

/**
 * `error` is spread last, so the `card_error` type from `toError` replaces the default one.
 */
const sendError = (exchange: Exchange, status: number, error: Record<string, unknown>) =>
  sendJson(exchange, {error: {type: 'invalid_request_error', ...error}}, status)

/** Reading and confirming an intent requires its client secret. */
function findIntent(database: Database, id: string, secret: string | null) {
  // The id becomes part of a database path, so it is checked before the read. An unknown id and a
  // wrong secret both give null, and the caller answers them alike.
  const intent = isValidKey(id) ? readIntent(database, id) : null
  return intent && intent.secret === secret ? intent : null
}

function addCard(exchange: Exchange, database: Database, form: URLSearchParams) {
  // Card fields arrive as `card[number]` and so on. Spaces are removed, and a missing field
  // becomes an empty string, which the checks below refuse.
  const field = (name: string) => (form.get(`card[${name}]`) ?? '').replaceAll(' ', '')
  const [number, month, year] = [field('number'), Number(field('exp_month')), field('exp_year')]
  // A two-digit year such as `40` becomes 2040.
  const expiresYear = Number(year.length === 2 ? `20${year}` : year)
  const card = findTestCard(number)
  const refuseCard = (code: string) => sendError(exchange, 402, toError(exchange, {code}))
  if (!card) return refuseCard('incorrect_number')
  // A card is valid until the end of its expiry month.
  if (!(month >= 1 && month <= 12) || !(Date.UTC(expiresYear, month) > Date.now())) {
    // `Date.UTC` counts months from 0, so month 12 of 2040 gives 1 January 2041, the first moment
    // after expiry. The negated comparisons also refuse NaN, which non-numeric input gives.
    return refuseCard('invalid_expiry_month')
  }
  if (!/^\d{3,4}$/.test(field('cvc'))) {
    return refuseCard('invalid_cvc')
  }
  // Only these four digits of the number are passed on for storage, along with the test card's
  // behaviour, brand and country.
  const last4 = number.slice(-4)
  return sendJson(
    exchange,
    toMethod(createPaymentMethod(database, {...card, expiresMonth: month, expiresYear, last4})),
  )
}

function confirm(exchange: Exchange, database: Database, intent: Intent, form: URLSearchParams) {
  // Without a card in the request, the one from the intent's creation or last attempt is used. If
  // there is none, the empty id finds no card and gives the 400 below.
  const paymentMethodId = form.get('payment_method') ?? intent.paymentMethodId ?? ''
  if (!isValidKey(paymentMethodId) || !readPaymentMethod(database, paymentMethodId)) {
    return sendError(exchange, 400, {
      ...toError(exchange, {code: 'parameter_missing'}),
      type: 'invalid_request_error',
    })
  }
  const confirmed = confirmIntent(database, intent, {paymentMethodId})
  const stripeIntent = toStripeIntent(exchange, confirmed)
  // A failed attempt is already stored at this point. The 402 error carries the updated intent
  // under `payment_intent` or `setup_intent`.
  return confirmed.error
    ? sendError(exchange, 402, {
        ...toError(exchange, confirmed.error),
        [stripeIntent.object]: stripeIntent,
      })
    : sendJson(exchange, stripeIntent)
}

/** The fake of a bank's 3-D Secure page. */
function sendBankPage(exchange: Exchange, {status}: Intent, isAnswered: boolean) {
  const translate = (...text: BilingualText) => inDeviceLanguage(exchange, text)
  // The form has no `action`, so it posts to the page's own URL, including the client secret in
  // the query.
  const question = `<p>${translate('Sample Bank asks: is it you who pays?', 'サンプル銀行からの確認です。ご本人のお支払いですか？')}</p><form method="post"><button name="answer" value="yes">${translate('Complete authentication', '認証する')}</button> <button name="answer" value="no">${translate('Fail authentication', '認証しない')}</button></form>`
  const thanks = `<p>${translate('Thank you. You can close this page and go back to the app.', 'ありがとうございます。このページを閉じて、アプリに戻ってください。')}</p><script>close()</script>`
  const canceled = `<p>${translate('This payment was canceled. Nothing was charged.', 'このお支払いはキャンセルされました。請求は行われていません。')}</p>`
  return sendProviderPage(
    exchange,
    translate('Sample Bank', 'サンプル銀行'),
    status === 'canceled' ? canceled : isAnswered ? thanks : question,
  )
}

/** The part of Stripe's HTTP API that clients use, and the fake bank's page. */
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
    // The body is read only once the path has matched, so a request for another handler keeps its
    // body unread.
    const form = isPost ? new URLSearchParams(await readBody(request)) : url.searchParams

    if (isPost && kind === 'payment_methods' && !id) return addCard(exchange, database, form)

    // On the bank page the secret is in the query even for a POST, whose body holds the answer.
    const secret = bankIntentId ? url.searchParams.get('client_secret') : form.get('client_secret')
    const intent = findIntent(database, bankIntentId ?? id, secret)
    if (!intent) {
      return sendError(exchange, 404, {code: 'resource_missing', message: 'No such intent.'})
    }
    if (bankIntentId) {
      if (isPost) authenticateIntent(database, intent, form.get('answer') === 'yes')
      // `intent` was read before the answer was applied, so its status is out of date after a
      // POST. `isPost` therefore selects the thanks, unless the intent was already canceled.
      return sendBankPage(exchange, intent, isPost || intent.status !== 'requires_action')
    }
    if (isPost && action) return confirm(exchange, database, intent, form)
    // What is left to answer is a plain GET. A POST without `confirm`, or a GET with it, is not
    // handled.
    return isPost || action ? false : sendJson(exchange, toStripeIntent(exchange, intent))
  }
