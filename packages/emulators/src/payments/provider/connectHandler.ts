import {isValidKey} from '../../database/values.ts'
import {escapeHtml, readBody, redirect, sendJson} from '../../http.ts'
import type {Exchange, Handler} from '../../http.ts'
import {newId} from '../../ids.ts'
import {inDeviceLanguage} from '../../records/readerLanguage.ts'
import type {BilingualText} from '../../records/readerLanguage.ts'
import type {World} from '../../World.ts'
import {
  createCode,
  createLogin,
  createPayoutDestination,
  findSession,
  payoutCurrencies,
  readConnectedAccount,
  redeemCode,
  saveConnectedAccount,
  startSession,
  toCapabilities,
} from './connect.ts'
import type {ConnectedAccount} from './connect.ts'
import {sendProviderPage} from './providerPage.ts'

/** The platform's registered OAuth redirect. */
export const returnPath = '/stripe/oauth/return'

type Translate = (...text: BilingualText) => string
const createTranslate =
  (exchange: Exchange): Translate =>
  (...text) =>
    inDeviceLanguage(exchange, text)

const payoutFields = (country: string, translate: Translate) => `
  <label>${translate('Country', '国')} <select name="country">${Object.keys(payoutCurrencies)
    .map(code => `<option${code === country ? ' selected' : ''}>${code}</option>`)
    .join('')}</select></label>
  <label>${translate('Payouts to', '入金先')} <select name="type"><option value="bank_account">${translate('a bank account', '銀行口座')}</option><option value="card">${translate('a debit card', 'デビットカード')}</option></select></label>
  <label>${translate('Number', '番号')} <input name="number" inputmode="numeric" value="000123456789"></label>`

/** The OAuth page on which a business connects its account. */
function sendAgreement(exchange: Exchange) {
  const translate = createTranslate(exchange)
  const prefilled = (field: string) => exchange.url.searchParams.get(`stripe_user[${field}]`) ?? ''
  const [first, last] = [prefilled('first_name'), prefilled('last_name')]
  const name = translate(`${first} ${last}`, `${last} ${first}`).trim()
  return sendProviderPage(
    exchange,
    translate('Sample payment provider', 'サンプル決済サービス'),
    `<h1>${translate('Get paid', '銀行口座の登録')}</h1><p>${escapeHtml(prefilled('business_name'))}<br>${escapeHtml(name)}<br>${escapeHtml(prefilled('email'))}</p>
    <form method="post">${payoutFields(prefilled('country'), translate)}
    <button name="answer" value="active">${translate('Finish', '登録する')}</button>
    <button name="answer" value="pending">${translate('Finish, still to be verified', '登録する（確認待ち）')}</button>
    <button name="answer" value="cancel">${translate('Cancel', 'キャンセル')}</button></form>`,
  )
}

const readPayout = (form: URLSearchParams) => {
  const selected = form.get('country') ?? ''
  const country = Object.hasOwn(payoutCurrencies, selected) ? selected : 'US'
  const bankDetails = {country, number: form.get('number') ?? ''}
  return {country, payout: createPayoutDestination(form.get('type') ?? '', bankDetails)}
}

function answerAgreement(exchange: Exchange, {database}: World, form: URLSearchParams) {
  const target = new URL(returnPath, exchange.origin)
  const answer = form.get('answer')
  if (answer === 'active' || answer === 'pending') {
    const id = `acct_${newId(16)}`
    saveConnectedAccount(database, {...readPayout(form), capabilities: toCapabilities(answer), id})
    target.searchParams.set('code', createCode(database, id))
  } else target.searchParams.set('error', 'access_denied')
  target.searchParams.set('state', exchange.url.searchParams.get('state') ?? '')
  return redirect(exchange, target.href)
}

/** The dashboard on which a business manages its account. */
function sendDashboard(exchange: Exchange, {capabilities, country, payout}: ConnectedAccount) {
  const translate = createTranslate(exchange)
  const {cardPayments, transfers} = capabilities
  // Card payments can be active while payouts aren't.
  const status = cardPayments === 'active' ? transfers : cardPayments
  return sendProviderPage(
    exchange,
    translate('Sample payment provider', 'サンプル決済サービス'),
    `<h1>${translate('Your account', 'アカウント')}</h1><p>${translate('Payouts to', '入金先：')} ${escapeHtml(payout.bankName ?? payout.cardBrand ?? '')} •••• ${payout.last4}<br>${translate('Payments:', '決済：')} ${status === 'active' ? translate('active', '利用できます') : translate(status, '確認が必要です')}</p>
    <form method="post">${payoutFields(country, translate)}
    <button name="change" value="payout">${translate('Change payouts', '入金先を変更')}</button></form>
    <form method="post"><button name="change" value="active">${translate('Mark as verified', '確認済みにする')}</button>
    <button name="change" value="inactive">${translate('Mark as needing attention', '確認が必要にする')}</button></form>`,
  )
}

type Session = NonNullable<ReturnType<typeof findSession>>

function changeAccount({database}: World, {account, userId}: Session, form: URLSearchParams) {
  const change = form.get('change')
  const fields =
    change === 'active' || change === 'inactive'
      ? {capabilities: toCapabilities(change)}
      : readPayout(form)
  const changed = {...account, ...fields}
  saveConnectedAccount(database, changed, userId)
  return changed
}

const toStripeAccount = ({capabilities, country, id, payout}: ConnectedAccount) => ({
  capabilities: {
    card_payments: capabilities.cardPayments,
    transfers: capabilities.transfers,
  },
  charges_enabled: capabilities.cardPayments === 'active',
  country,
  external_accounts: {
    data: [
      {
        bank_name: payout.bankName,
        brand: payout.cardBrand,
        country,
        currency: payout.currency,
        default_for_currency: true,
        exp_month: payout.expiresMonth,
        exp_year: payout.expiresYear,
        id: payout.id,
        last4: payout.last4,
        object: payout.type,
        routing_number: payout.routingNumber,
      },
    ],
    has_more: false,
    object: 'list',
  },
  id,
  object: 'account',
  type: 'express',
})

const sendError = (exchange: Exchange, status: number, error: Record<string, unknown>) =>
  sendJson(exchange, {error: {type: 'invalid_request_error', ...error}}, status)

/** The fake of Stripe Connect: pages for businesses, and the HTTP API for servers. */
export const createConnectHandler =
  (world: World): Handler =>
  async exchange => {
    const {database} = world
    const {origin, path, request} = exchange
    const isPost = request.method === 'POST'
    const readForm = async () => new URLSearchParams(await readBody(request))

    if (path === '/express/oauth/authorize') {
      return isPost ? answerAgreement(exchange, world, await readForm()) : sendAgreement(exchange)
    }

    const [, page, key = ''] = /^\/express\/(login|dashboard)\/(\w+)$/.exec(path) ?? []
    if (page === 'login') {
      const session = startSession(database, key)
      return session
        ? redirect(exchange, `${origin}/express/dashboard/${session}`)
        : sendProviderPage(
            exchange,
            createTranslate(exchange)('Expired', '期限切れ'),
            `<p>${createTranslate(exchange)('This link was good for one use.', 'このリンクは1回だけ使えます。')}</p>`,
          )
    }
    if (page === 'dashboard') {
      const session = findSession(database, key)
      if (!session) return false
      return sendDashboard(
        exchange,
        isPost ? changeAccount(world, session, await readForm()) : session.account,
      )
    }

    const [, id = '', action] = /^\/v1\/accounts\/(\w[\w-]*)(\/login_links)?$/.exec(path) ?? []
    if (!id && path !== '/oauth/token') return false
    if (request.headers.authorization !== `Bearer ${world.providerKey}`) {
      return sendError(exchange, 401, {message: 'Only for the platform’s own servers.'})
    }
    if (path === '/oauth/token') {
      const code = (await readForm()).get('code') ?? ''
      const accountId = isValidKey(code) && redeemCode(database, code)
      return accountId
        ? sendJson(exchange, {livemode: false, scope: 'read_write', stripe_user_id: accountId})
        : sendJson(exchange, {error: 'invalid_grant', error_description: 'No such code'}, 400)
    }
    const account = readConnectedAccount(database, id)
    if (!account) {
      return sendError(exchange, 404, {code: 'resource_missing', message: 'No such account.'})
    }
    return action
      ? sendJson(exchange, {
          created: Math.floor(Date.now() / 1000),
          object: 'login_link',
          url: `${origin}/express/login/${createLogin(database, {accountId: id})}`,
        })
      : sendJson(exchange, toStripeAccount(account))
  }
