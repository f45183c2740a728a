import {CurrencyUtils} from './CurrencyUtils'

it.each([
  ['omits the cents of whole amounts', 150000, 'en-US', 'usd', '$1,500'],
  ['shows cents if there are any', 150050, 'en-US', 'usd', '$1,500.50'],
  ['never divides yen', 1500, 'en-US', 'jpy', '¥1,500'],
  ['shows the cents of a refund', -550, 'en-US', 'usd', '-$5.50'],
  ['never shows a negative zero', -0.4, 'en-US', 'usd', '$0'],
  ['formats for the locale', 500, 'fr', 'eur', '5 €'],
  ['distinguishes dollars', 500, 'en', 'cad', 'CA$5'],
  ['shows ??? for an unknown currency', 500, 'en', '', '???'],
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
])('limits charges in %s', (currency, minimum, digits, maximum) => {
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
  'for an account in %s paid out in %s, charging %s to a card from %s has a fee rate of %d',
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

it('throws for an account whose fees are not in the table', () =>
  expect(() => CurrencyUtils.StripeFixedFee('CH', 'chf')).toThrow(
    'unsupported fee structure: CH, chf',
  ))

it.each([
  ['uses the preferred currency if an account has it', ['usd', 'eur'], 'eur', 'eur'],
  ['otherwise uses that of the first account', ['usd', 'eur'], 'gbp', 'usd'],
  ['uses the preferred one if there is no account', [], 'gbp', 'gbp'],
])('the payout currency: %s', (_, currencies, preferred, expected) => {
  const externalAccounts = Object.fromEntries(
    currencies.map((currency, index) => [`ba_${index}`, {currency}]),
  )
  expect(CurrencyUtils.ResolveSettlementCurrencyForAccount({externalAccounts}, preferred)).toBe(
    expected,
  )
})
