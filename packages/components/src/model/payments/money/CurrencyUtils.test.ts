import {CurrencyUtils} from './CurrencyUtils'

it.each([
  ['leaves whole amounts without cents', 150000, 'en-US', 'usd', '$1,500'],
  ['shows cents where there are any', 150050, 'en-US', 'usd', '$1,500.50'],
  ['never divides yen', 1500, 'en-US', 'jpy', '¥1,500'],
  ['shows the cents of a refund', -550, 'en-US', 'usd', '-$5.50'],
  ['has no negative zero', -0.4, 'en-US', 'usd', '$0'],
  ['writes like the locale', 500, 'fr', 'eur', '5 €'],
  ['tells dollars apart', 500, 'en', 'cad', 'CA$5'],
  ['admits a currency that nobody knows', 500, 'en', '', '???'],
])('%s', (_, amount, locale, currency, text) =>
  expect(CurrencyUtils.Format(amount, locale, currency).replace(/\s/, ' ')).toBe(text),
)

it.each([
  ['usd', 300, 4, 500_000],
  ['gbp', 180, 4, 500_000],
  ['hkd', 2400, 5, 5_000_000],
  ['mxn', 5994, 5, 5_000_000],
  ['cop', 1_200_000, 8, 5_000_000_000],
  ['jpy', 300, 6, 500_000],
  ['xyz', 300, 4, 500_000],
])('limits what may be charged in %s', (currency, minimum, digits, maximum) => {
  expect(CurrencyUtils.MinimumChargeInCents(currency)).toBe(minimum)
  expect(CurrencyUtils.MaxDigitsByCurrency(currency)).toBe(digits)
  expect(CurrencyUtils.MaxChargeInCents(currency)).toBe(maximum)
})

it.each([
  ['US', 'usd', 'usd', 'US', 0.029],
  ['US', 'usd', 'usd', 'FR', 0.044],
  ['FR', 'eur', 'usd', 'DE', 0.025],
  ['GB', 'gbp', 'eur', 'GB', 0.035],
  ['CA', 'usd', 'cad', 'CA', 0.049],
  ['', 'usd', 'usd', 'US', 0],
])(
  'an account in %s paid out in %s takes %s from a card of %s at %d',
  (accountCountry, settlementCurrency, presentmentCurrency, paymentMethodCountry, fee) =>
    expect(
      CurrencyUtils.StripeVariableFee({
        accountCountry,
        paymentMethodCountry,
        presentmentCurrency,
        settlementCurrency,
      }),
    ).toBeCloseTo(fee, 10),
)

it('refuses to guess the fees of an account that the table lacks', () =>
  expect(() => CurrencyUtils.StripeFixedFee('CH', 'chf')).toThrow(
    'unsupported fee structure: CH, chf',
  ))

it.each([
  ['takes the preferred currency where an account has it', ['usd', 'eur'], 'eur', 'eur'],
  ['else the first account’s', ['usd', 'eur'], 'gbp', 'usd'],
  ['else the preferred one', [], 'gbp', 'gbp'],
])('the payout %s', (_, currencies, preferred, expected) => {
  const externalAccounts = Object.fromEntries(
    currencies.map((currency, index) => [`ba_${index}`, {currency}]),
  )
  expect(CurrencyUtils.ResolveSettlementCurrencyForAccount({externalAccounts}, preferred)).toBe(
    expected,
  )
})
