import {SupportedPresentmentCurrencies} from '../../../components/src/model/payments/money/SupportedPresentmentCurrencies.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {Plan} from './paymentRecords.ts'
import {monthsOf} from './periods.ts'

export const formatMoney = (
  amountInCents = 0,
  currency = 'usd',
  language = 'en-US',
  options: Intl.NumberFormatOptions = {},
) => {
  // Intl shows some currencies without decimals that have them in payments, such as Colombian pesos.
  const digits = SupportedPresentmentCurrencies[currency]?.zeroDecimal ? 0 : 2
  return new Intl.NumberFormat(language, {
    ...options,
    currency,
    minimumFractionDigits: digits,
    style: 'currency',
  })
    .format(amountInCents / 10 ** digits)
    .replace('￥', '¥')
}

const periods: Readonly<Record<number, BilingualText>> = {
  1: ['a month', '月額'],
  12: ['a year', '年額'],
}

/** The price of a plan per period, plus the initiation fee if there is one. */
export function describePrice(plan: Plan, fee = 0): BilingualText {
  const {amountInCents = 0, currency} = plan.price ?? {}
  // Same format as in the app.
  const format = {trailingZeroDisplay: 'stripIfInteger'} as const
  const write = (amount: number, language: string) =>
    formatMoney(amount, currency, language, format)
  const [oneTimeFee, oneTimeFeeInJapanese] = [write(fee, 'en-US'), write(fee, 'ja-JP')]
  if (amountInCents === 0) {
    return fee > 0
      ? [`${oneTimeFee} once`, `初回のみ${oneTimeFeeInJapanese}`]
      : ['free of charge', '無料']
  }
  const months = monthsOf(plan)
  const [every, each] = periods[months] ?? [`every ${months} months`, `${months}か月ごとに`]
  const [price, priceInJapanese] = [
    `${write(amountInCents, 'en-US')} ${every}`,
    `${each}${write(amountInCents, 'ja-JP')}`,
  ]
  if (fee === 0) return [price, priceInJapanese]
  return [
    `${price}, and ${oneTimeFee} once`,
    `${priceInJapanese}、初回のみ入会金${oneTimeFeeInJapanese}`,
  ]
}
