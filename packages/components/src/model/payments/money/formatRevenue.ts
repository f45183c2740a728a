import type {PaymentRecord} from '../paymentRecords'
import {CurrencyUtils} from './CurrencyUtils'

/** Payments minus refunds, summed by currency. */
export const formatRevenue = (
  payments: readonly Pick<PaymentRecord, 'amountInCents' | 'currency'>[],
  language: string,
  defaultCurrency: string,
) => {
  const sums = new Map<string, number>()
  for (const {amountInCents = 0, currency = 'usd'} of payments) {
    sums.set(currency, (sums.get(currency) ?? 0) + amountInCents)
  }
  if (sums.size === 0) sums.set(defaultCurrency, 0)
  return [...sums]
    .map(([currency, amount]) => CurrencyUtils.Format(amount, language, currency))
    .join(' | ')
}
