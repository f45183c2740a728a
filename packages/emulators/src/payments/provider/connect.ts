import type {Database} from '../../database/Database.ts'
import {newId} from '../../ids.ts'

/** A connected account: a business that receives payouts through the platform. */
export type ConnectedAccount = {
  capabilities: {cardPayments: Capability; transfers: Capability}
  country: string
  id: string
  payout: PayoutDestination
}
type Capability = 'active' | 'inactive' | 'pending'

/** The bank account or debit card that receives the payouts. */
type PayoutDestination = {
  bankName?: string
  cardBrand?: string
  currency: string
  expiresMonth?: number
  expiresYear?: number
  id: string
  last4: string
  routingNumber?: string
  type: 'bank_account' | 'card'
}

const root = 'paymentProvider'

/** Supported countries, with their payout currencies. */
export const payoutCurrencies: Readonly<Record<string, string>> = {
  AU: 'aud',
  CA: 'cad',
  CH: 'chf',
  DE: 'eur',
  FR: 'eur',
  GB: 'gbp',
  HK: 'hkd',
  JP: 'jpy',
  MX: 'mxn',
  US: 'usd',
}

export const createPayoutDestination = (
  type: string,
  {country, number}: {country: string; number: string},
): PayoutDestination => {
  const currency = payoutCurrencies[country] ?? 'usd'
  const last4 = number.replace(/\D/g, '').slice(-4).padStart(4, '0')
  return type === 'card'
    ? {
        cardBrand: 'Visa',
        currency,
        expiresMonth: 8,
        expiresYear: new Date().getFullYear() + 4,
        id: `card_${newId(14)}`,
        last4,
        type,
      }
    : {
        bankName: 'Sample Bank',
        currency,
        id: `ba_${newId(14)}`,
        last4,
        routingNumber: '110000000',
        type: 'bank_account',
      }
}

export const toCapabilities = (state: Capability) => ({cardPayments: state, transfers: state})

export const readConnectedAccount = (database: Database, id: string) =>
  database.read<ConnectedAccount>(`${root}/accounts/${id}`)

/** `userId` is set if a user changes the account on the provider's pages. */
export const saveConnectedAccount = (
  database: Database,
  account: ConnectedAccount,
  userId?: string,
) => database.apply([[[root, 'accounts', account.id], account]], userId)

export const changedAccountIds = (paths: readonly (readonly string[])[]) =>
  new Set(paths.flatMap(([area, list, id]) => (area === root && list === 'accounts' && id) || []))

/** Creates a key that can be used once. */
const createToken = (database: Database, kind: 'codes' | 'logins', value: Login | string) => {
  const key = newId(32)
  database.write({[`${root}/${kind}/${key}`]: value})
  return key
}

const redeemToken = <Value>(database: Database, kind: 'codes' | 'logins', key: string) => {
  const path = `${root}/${kind}/${key}`
  const value = database.read<Value>(path)
  if (value) database.write({[path]: null})
  return value
}

/** An OAuth code, which proves that the business has connected its account. */
export const createCode = (database: Database, accountId: string) =>
  createToken(database, 'codes', accountId)
export const redeemCode = (database: Database, code: string) =>
  redeemToken<string>(database, 'codes', code)

/**
 * A login to an account's dashboard. `userId` is missing if the login link was created through the HTTP API.
 */
type Login = {accountId: string; userId?: string}

/** Creates the key of a one-time login link to the account's dashboard. */
export const createLogin = (database: Database, login: Login) =>
  createToken(database, 'logins', login)

/** Exchanges the key of a login link for a session key. */
export function startSession(database: Database, key: string) {
  const login = redeemToken<Login>(database, 'logins', key)
  if (!login) return null
  const session = newId(32)
  database.write({[`${root}/sessions/${session}`]: login})
  return session
}
export const findSession = (database: Database, session: string) => {
  const {accountId = '', userId} = database.read<Login>(`${root}/sessions/${session}`) ?? {}
  const account = readConnectedAccount(database, accountId)
  return account && {account, userId}
}

/** Returns the changes that end all dashboard sessions and login links of an account. */
export const revokeLogins = (database: Database, accountId: string) =>
  Object.fromEntries(
    ['logins', 'sessions'].flatMap(kind =>
      Object.entries(database.read<Record<string, Login>>(`${root}/${kind}`) ?? {})
        .filter(([, login]) => login.accountId === accountId)
        .map(([key]) => [`${root}/${kind}/${key}`, null]),
    ),
  )
