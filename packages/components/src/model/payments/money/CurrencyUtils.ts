import type {StripeAccountRecord} from '../paymentRecords'
import {findProcessingFee} from './processingFees'
import {SupportedPresentmentCurrencies} from './SupportedPresentmentCurrencies'

type FormatOptions = {narrow?: boolean}

// Making a formatter takes far longer than using it.
const formatters = new Map<string, Intl.NumberFormat>()

const findFormatter = (
  locale: string,
  currency: string,
  fractionDigits: 0 | 2,
  {narrow = false}: FormatOptions,
) => {
  const key = [locale, currency, fractionDigits, narrow].join()
  const known = formatters.get(key)
  if (known) return known
  const formatter = new Intl.NumberFormat(locale, {
    currency,
    currencyDisplay: narrow ? 'narrowSymbol' : 'symbol',
    minimumFractionDigits: fractionDigits,
    style: 'currency',
  })
  formatters.set(key, formatter)
  return formatter
}

/** Some phones write a Japanese price with a wide sign before its narrow digits. */
const narrowYen = (price: string) => price.replace('￥', '¥')

/** A locale or currency that the device doesn't know. */
const unknown = '???'

const isZeroDecimal = (currency: string) =>
  SupportedPresentmentCurrencies[currency]?.zeroDecimal === true

const minimumCharge = (currency: string) =>
  6 * (SupportedPresentmentCurrencies[currency]?.minimumCharge ?? 50)

const maxDigits = (currency: string) =>
  String(minimumCharge(currency) * 1000).length - (isZeroDecimal(currency) ? 0 : 2)

/**
 * The rules of money. Amounts are whole numbers of a currency's smallest unit, which is called cent
 * whatever the currency; a basic unit is what people type and read.
 */
export const CurrencyUtils = {
  ConvertToBasicUnit: (amount: number, currency: string) =>
    isZeroDecimal(currency) ? amount : amount / 100,

  /** Not rounded: people may type parts of the smallest unit. */
  ConvertToSmallestUnit: (price: number, currency: string) =>
    isZeroDecimal(currency) ? price : price * 100,

  CurrencySymbol: (locale: string, currency: string, narrow = false) => {
    try {
      const price = findFormatter(locale, currency, 0, {narrow}).format(0)
      return narrowYen(price).replaceAll('0', '').trim()
    } catch {
      return unknown
    }
  },

  /** Cents show only where there are any. */
  Format: (amount: number, locale: string, currency: string, options: FormatOptions = {}) => {
    // Adding zero takes the sign from a negative one.
    const cents = Math.round(amount) + 0
    const hasCents = !isZeroDecimal(currency) && cents % 100 !== 0
    try {
      const price = CurrencyUtils.ConvertToBasicUnit(cents, currency)
      return narrowYen(findFormatter(locale, currency, hasCents ? 2 : 0, options).format(price))
    } catch {
      return unknown
    }
  },

  GetFixedPlatformFee: (currency: string) =>
    SupportedPresentmentCurrencies[currency]?.fixedPlatformFee ?? 0,

  IsSupportedPresentmentCurrency: (currency: string) =>
    Object.hasOwn(SupportedPresentmentCurrencies, currency),

  IsZeroDecimalCurrency: isZeroDecimal,

  MaxChargeInCents: (currency: string) =>
    10 ** maxDigits(currency) * (isZeroDecimal(currency) ? 0.5 : 50),

  /** How many characters a price may have. */
  MaxDigitsByCurrency: maxDigits,

  /** The smallest amount that may be charged, apart from nothing. */
  MinimumChargeInCents: minimumCharge,

  /** The currency in which a group is paid out: the preferred one where an account takes it. */
  ResolveSettlementCurrencyForAccount: (
    account: Pick<StripeAccountRecord, 'externalAccounts'> | null | undefined,
    preferredCurrency: string,
  ) => {
    const currencies = Object.values(account?.externalAccounts ?? {}).flatMap(
      ({currency}) => currency || [],
    )
    return currencies.includes(preferredCurrency)
      ? preferredCurrency
      : (currencies[0] ?? preferredCurrency)
  },

  /** What the card processor takes of each charge; throws for accounts with unknown fees. */
  StripeFixedFee: (accountCountry: string, settlementCurrency: string) =>
    accountCountry && settlementCurrency
      ? findProcessingFee(accountCountry, settlementCurrency).fixedTransactionFee
      : 0,

  /** The share that the card processor takes; throws for accounts with unknown fees. */
  StripeVariableFee: ({
    accountCountry,
    paymentMethodCountry,
    presentmentCurrency,
    settlementCurrency,
  }: {
    accountCountry: string
    paymentMethodCountry: string
    presentmentCurrency: string
    settlementCurrency: string
  }) => {
    if (!accountCountry || !settlementCurrency) return 0
    const fee = findProcessingFee(accountCountry, settlementCurrency)
    const cardFee = fee.variableFeeByCountry?.[paymentMethodCountry] ?? fee.variableFeeDefault
    const isConverted = presentmentCurrency !== settlementCurrency
    return cardFee + (isConverted ? fee.currencyConversionFee : 0)
  },

  SupportedPresentmentCurrencies: () => Object.keys(SupportedPresentmentCurrencies),
}
