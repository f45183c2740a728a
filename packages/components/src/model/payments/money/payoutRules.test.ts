import {CurrencyUtils} from './CurrencyUtils'
import {findCardFees, isOutOfLimits, splitPrice} from './payoutRules'
import {readPrice} from './priceText'

it.each([
  ['dollars', 'US', 'usd', 1000, '$8.91', '$11.09'],
  ['yen', 'JP', 'jpy', 1000, '¥914', '¥1,086'],
  ['francs, with the default fees', 'CH', 'chf', 1000, 'CHF 8.91', 'CHF 11.09'],
])('splits a price in %s', (_, country, currency, amount, net, gross) => {
  const account = {country, externalAccounts: {bank: {currency}}}
  const charge = {account, accountCountry: country, currency, paymentMethodCountry: country}
  const split = splitPrice(amount, {platformFeeVariable: 0.05}, findCardFees(charge))
  const format = (part: number) => CurrencyUtils.Format(part, 'en-US', currency).replace(/\s/, ' ')
  expect([format(split.net), format(split.gross)]).toEqual([net, gross])
})

it.each([
  ['usd', 0, false],
  ['usd', 299, true],
  ['usd', 300, false],
  ['usd', 500_000, false],
  ['usd', 500_001, true],
  ['jpy', 299, true],
  ['jpy', 300, false],
  ['gbp', 179, true],
])('in %s, %d is out of limits: %s', (currency, amount, isOut) =>
  expect(isOutOfLimits(amount, currency)).toBe(isOut),
)

it.each([
  ['4.99', 4.99],
  ['4,99', 4.99],
  ['１５００', 1500],
  ['¥1500', 1500],
  ['', 0],
  ['.', 0],
  ['5,000', 5000],
  ['1.234,50', 1234.5],
  ['500,000', 500_000],
  ['0.500', 0.5],
  ['Fr. 1’249.90 p.P.', 1249.9],
  ['abc', 0],
])('reads "%s" as %d', (text, price) => expect(readPrice(text)).toBe(price))
