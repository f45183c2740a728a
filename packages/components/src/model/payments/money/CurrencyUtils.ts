import type {StripeAccountRecord} from '../paymentRecords'
import {findProcessingFee} from './processingFees'
import {SupportedPresentmentCurrencies} from './SupportedPresentmentCurrencies'

type FormatOptions = {narrow?: boolean}

// Cached, because creating an `Intl.NumberFormat` is slow.
const formatters = new Map<string, Intl.NumberFormat>()

const findFormatter = (
  locale: string,
  currency: string,
  fractionDigits: 0 | 2,
  {narrow = false}: FormatOptions,
) => {
  const key = [locale, currency, fractionDigits, narrow].join()
  const cached = formatters.get(key)
  if (cached) return cached
  const formatter = new Intl.NumberFormat(locale, {
    currency,
    currencyDisplay: narrow ? 'narrowSymbol' : 'symbol',
    minimumFractionDigits: fractionDigits,
    style: 'currency',
  })
  formatters.set(key, formatter)
  return formatter
}

/** Some phones format yen with a full-width sign. */
const narrowYen = (price: string) => price.replace('￥', '¥')

/** Shown if the device doesn't support the locale or currency. */
const unknown = '???'

const isZeroDecimal = (currency: string) =>
  SupportedPresentmentCurrencies[currency]?.zeroDecimal === true

const minimumCharge = (currency: string) =>
  6 * (SupportedPresentmentCurrencies[currency]?.minimumCharge ?? 50)

const maxDigits = (currency: string) =>
  String(minimumCharge(currency) * 1000).length - (isZeroDecimal(currency) ? 0 : 2)

/**
 * Currency rules. Amounts are integers in the currency's smallest unit, called "cents" here for
 * every currency. The basic unit (such as dollars) is what users type and read.
 */
export const CurrencyUtils = {
  ConvertToBasicUnit: (amount: number, currency: string) =>
    isZeroDecimal(currency) ? amount : amount / 100,

  /** Not rounded: users may type fractions of a cent. */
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

  /** Shows cents only if there are any. */
  Format: (amount: number, locale: string, currency: string, options: FormatOptions = {}) => {
    // Adding 0 turns -0 into 0.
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

  /** The maximum number of characters of a price. */
  MaxDigitsByCurrency: maxDigits,

  /** The smallest amount that can be charged, other than 0. */
  MinimumChargeInCents: minimumCharge,

  /**
   * The currency in which a group is paid out: the preferred one if one of its accounts supports
   * it.
   */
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

  /** The card processor's fixed fee per charge. Throws for accounts with unknown fees. */
  StripeFixedFee: (accountCountry: string, settlementCurrency: string) =>
    accountCountry && settlementCurrency
      ? findProcessingFee(accountCountry, settlementCurrency).fixedTransactionFee
      : 0,

  /**
   * The card processor's fee as a fraction of the charge. Throws for accounts with unknown fees.
   */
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
