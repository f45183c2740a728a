import type {Database} from '../../database/Database.ts'
import {newId} from '../../ids.ts'

/** The provider's own record of a business that is paid through the platform. */
export type ConnectedAccount = {
  capabilities: {cardPayments: Capability; transfers: Capability}
  country: string
  id: string
  payout: PayoutDestination
}
type Capability = 'active' | 'inactive' | 'pending'

/** The bank account, or the debit card, to which the money goes. */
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

/** Where businesses can be, and what they are paid out in. */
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

/** Where somebody changes it on the provider's pages, it is said who. */
export const saveConnectedAccount = (
  database: Database,
  account: ConnectedAccount,
  userId?: string,
) => database.apply([[[root, 'accounts', account.id], account]], userId)

/** The accounts among changed paths. */
export const changedAccountIds = (paths: readonly (readonly string[])[]) =>
  new Set(paths.flatMap(([area, list, id]) => (area === root && list === 'accounts' && id) || []))

/** Something that is good for one use. */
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

/** Proves to the platform that the business has agreed. */
export const createCode = (database: Database, accountId: string) =>
  createToken(database, 'codes', accountId)
export const redeemCode = (database: Database, code: string) =>
  redeemToken<string>(database, 'codes', code)

/** Whom the platform sends to an account's dashboard; other servers don't say. */
type Login = {accountId: string; userId?: string}

/** The key of a link that opens the account's dashboard, once. */
export const createLogin = (database: Database, login: Login) =>
  createToken(database, 'logins', login)

/** Answers the key under which the dashboard stays open. */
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

/** Whoever had a link to the account's dashboard, or has it open, has to ask for another one. */
export const revokeLogins = (database: Database, accountId: string) =>
  Object.fromEntries(
    ['logins', 'sessions'].flatMap(kind =>
      Object.entries(database.read<Record<string, Login>>(`${root}/${kind}`) ?? {})
        .filter(([, login]) => login.accountId === accountId)
        .map(([key]) => [`${root}/${kind}/${key}`, null]),
    ),
  )
