import type {Database} from '../database/Database.ts'
import {readGroup} from '../records/groups.ts'

/** In the smallest unit of each currency. */
const fixedFees: Readonly<Record<string, number>> = {
  aud: 89,
  cad: 79,
  chf: 49,
  cop: 200000,
  eur: 59,
  gbp: 49,
  hkd: 460,
  jpy: 89,
  mxn: 1000,
  usd: 59,
}

/** Whether groups can charge in a currency. */
export const isChargeable = (currency: unknown) =>
  typeof currency === 'string' && Object.hasOwn(fixedFees, currency)

/** What the card processor takes of a charge to a card from the currency's own country. */
const processingFees: Readonly<Record<string, {fixed: number; variable: number}>> = {
  aud: {fixed: 30, variable: 0.0175},
  cad: {fixed: 30, variable: 0.029},
  eur: {fixed: 25, variable: 0.015},
  gbp: {fixed: 20, variable: 0.015},
  hkd: {fixed: 235, variable: 0.034},
  jpy: {fixed: 0, variable: 0.036},
  mxn: {fixed: 300, variable: 0.036},
}
const usualProcessingFee = {fixed: 30, variable: 0.029}

const minimumCharges: Readonly<Record<string, number>> = {
  cop: 200000,
  gbp: 30,
  hkd: 400,
  mxn: 999,
}

/** Nothing smaller can be charged, except nothing at all. */
export const minimumCharge = (currency: string) => 6 * (minimumCharges[currency] ?? 50)

/** The most that a membership may cost at once: some thousands of dollars, and as much elsewhere. */
export const maximumCharge = (currency: string) =>
  10 ** String(minimumCharge(currency) * 1000).length / 2

/** What a payer pays on top of the price where the group doesn't bear the fees. */
export function findServiceFee(
  database: Database,
  groupId: string,
  amount: number,
  currency: string,
) {
  if (amount === 0) return 0
  const {platformFeeVariable, presentmentCurrency} = readPlatformFee(database, groupId)
  const {fixed, variable} = processingFees[currency] ?? usualProcessingFee
  // In the money that is paid: the group may sell in another one by now.
  const platformFeeFixed = presentmentCurrency ? (fixedFees[currency] ?? 0) : 0
  return Math.round(amount * (platformFeeVariable + variable) + platformFeeFixed + fixed)
}

/** What the platform takes of each payment that a group receives. */
export function readPlatformFee(database: Database, groupId: string) {
  const presentmentCurrency = readGroup(database, groupId)?.presentmentCurrency ?? ''
  return {
    platformFeeFixed: fixedFees[presentmentCurrency] ?? 0,
    platformFeeVariable: 0.03,
    presentmentCurrency,
  }
}
