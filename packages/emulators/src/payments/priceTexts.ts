import type {Told} from '../records/readerLanguage.ts'
import type {Plan} from './paymentRecords.ts'
import {monthsOf} from './periods.ts'

export const toMoney = (
  amountInCents = 0,
  currency = 'usd',
  language = 'en-US',
  options: Intl.NumberFormatOptions = {},
) => {
  const format = new Intl.NumberFormat(language, {...options, currency, style: 'currency'})
  const price = amountInCents / 10 ** (format.resolvedOptions().maximumFractionDigits ?? 2)
  return format.format(price).replace('￥', '¥')
}

const periods: Readonly<Record<number, Told>> = {1: ['a month', '月額'], 12: ['a year', '年額']}

/** What a plan costs from one period to the next. */
export function describePrice(plan: Plan): Told {
  const {amountInCents = 0, currency} = plan.price ?? {}
  if (amountInCents === 0) return ['free of charge', '無料']
  const months = monthsOf(plan)
  // As the app writes prices.
  const short = {trailingZeroDisplay: 'stripIfInteger'} as const
  const [every, each] = periods[months] ?? [`every ${months} months`, `${months}か月ごとに`]
  return [
    `${toMoney(amountInCents, currency, 'en-US', short)} ${every}`,
    `${each}${toMoney(amountInCents, currency, 'ja-JP', short)}`,
  ]
}
