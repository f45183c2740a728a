import {SupportedPresentmentCurrencies as currencies} from '../../../components/src/model/payments/money/SupportedPresentmentCurrencies.ts'
import type {Database} from '../database/Database.ts'
import {readGroup} from '../records/groups.ts'

/** The platform's fixed fee, in the smallest unit of the currency. */
const fixedFee = (currency: string) => currencies[currency]?.fixedPlatformFee ?? 0

/** Whether groups can charge in a currency. */
export const isChargeable = (currency: unknown) =>
  typeof currency === 'string' && Object.hasOwn(currencies, currency)

/** The card processor's fee for domestic cards. */
const processingFees: Readonly<Record<string, {fixed: number; variable: number}>> = {
  aud: {fixed: 30, variable: 0.0175},
  cad: {fixed: 30, variable: 0.029},
  eur: {fixed: 25, variable: 0.015},
  gbp: {fixed: 20, variable: 0.015},
  hkd: {fixed: 235, variable: 0.034},
  jpy: {fixed: 0, variable: 0.036},
  mxn: {fixed: 300, variable: 0.036},
}
const defaultProcessingFee = {fixed: 30, variable: 0.029}

/** The smallest price above 0 that can be charged. */
export const minimumCharge = (currency: string) => 6 * (currencies[currency]?.minimumCharge ?? 50)

/** The maximum price of a membership: a few thousand dollars, or about as much in other currencies. */
export const maximumCharge = (currency: string) =>
  10 ** String(minimumCharge(currency) * 1000).length / 2

/** The service fee that the user pays on top of the price if the group doesn't absorb the fees. */
export function findServiceFee(
  database: Database,
  groupId: string,
  amount: number,
  currency: string,
) {
  if (amount === 0) return 0
  const {platformFeeVariable, presentmentCurrency} = readPlatformFee(database, groupId)
  const {fixed, variable} = processingFees[currency] ?? defaultProcessingFee
  // Uses the currency of the payment, because the group may have changed its own since.
  const platformFeeFixed = presentmentCurrency ? fixedFee(currency) : 0
  return Math.round(amount * (platformFeeVariable + variable) + platformFeeFixed + fixed)
}

/** The platform's fee for each payment to a group. */
export function readPlatformFee(database: Database, groupId: string) {
  const presentmentCurrency = readGroup(database, groupId)?.presentmentCurrency ?? ''
  return {
    platformFeeFixed: fixedFee(presentmentCurrency),
    platformFeeVariable: 0.03,
    presentmentCurrency,
  }
}
