import {formatRevenue} from './formatRevenue'

it('sums payments by currency, refunds included', () => {
  const payments = [
    {amountInCents: 1000, currency: 'usd'},
    {amountInCents: 500, currency: 'jpy'},
    {amountInCents: -1000},
  ]
  expect(formatRevenue(payments, 'en', 'eur')).toBe('$0 | ¥500')
  expect(formatRevenue([], 'en', 'eur')).toBe('€0')
})
