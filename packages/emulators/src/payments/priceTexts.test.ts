import {formatMoney} from './priceTexts.ts'

it.each([
  ['usd', '$1,250.00'],
  ['jpy', '¥125,000'],
  ['cop', 'COP 1,250.00'],
])('formats amounts in %s', (currency, text) =>
  expect(formatMoney(125000, currency).replace(/\s/, ' ')).toBe(text),
)
