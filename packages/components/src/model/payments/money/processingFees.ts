type ProcessingFee = {
  /** Added if the group is paid out in a different currency than it charges. */
  currencyConversionFee: number
  /** per charge, in the smallest unit of the payout currency */
  fixedTransactionFee: number
  /** by the card's country; all rates are fractions of the charge */
  variableFeeByCountry?: Readonly<Record<string, number>>
  variableFeeDefault: number
}

// The payment provider uses EL for Greece.
const europe =
  'AT BE BG CY CZ DE DK EE EL ES FI FR HR HU IE IS IT LI LT LU LV MT NL NO PL PT RO SE SI SK'.split(
    ' ',
  )

const forEurope = <Value>(value: Value): Record<string, Value> =>
  Object.fromEntries(europe.map(country => [country, value]))

const europeanAccount: Record<string, ProcessingFee> = {
  eur: {
    currencyConversionFee: 0.01,
    fixedTransactionFee: 25,
    variableFeeByCountry: {...forEurope(0.015), GB: 0.025},
    variableFeeDefault: 0.0325,
  },
}

const britishRates = {
  variableFeeByCountry: {...forEurope(0.025), GB: 0.015},
  variableFeeDefault: 0.0325,
}

const canadianAccount: ProcessingFee = {
  currencyConversionFee: 0.02,
  fixedTransactionFee: 30,
  variableFeeByCountry: {CA: 0.029},
  variableFeeDefault: 0.035,
}

/** By the country of the group's account, then by its payout currency. */
const ProcessingFeeTable: Readonly<Record<string, Readonly<Record<string, ProcessingFee>>>> = {
  ...forEurope(europeanAccount),
  AU: {
    aud: {
      currencyConversionFee: 0.02,
      fixedTransactionFee: 30,
      variableFeeByCountry: {AU: 0.0175},
      variableFeeDefault: 0.029,
    },
  },
  CA: {cad: canadianAccount, usd: canadianAccount},
  GB: {
    eur: {currencyConversionFee: 0.02, fixedTransactionFee: 25, ...britishRates},
    gbp: {currencyConversionFee: 0.02, fixedTransactionFee: 20, ...britishRates},
    usd: {currencyConversionFee: 0.01, fixedTransactionFee: 30, ...britishRates},
  },
  HK: {
    hkd: {currencyConversionFee: 0.02, fixedTransactionFee: 235, variableFeeDefault: 0.034},
  },
  JP: {jpy: {currencyConversionFee: 0.02, fixedTransactionFee: 0, variableFeeDefault: 0.036}},
  MX: {
    mxn: {currencyConversionFee: 0.02, fixedTransactionFee: 300, variableFeeDefault: 0.036},
  },
  US: {
    usd: {
      currencyConversionFee: 0.01,
      fixedTransactionFee: 30,
      variableFeeByCountry: {US: 0.029},
      variableFeeDefault: 0.044,
    },
  },
}

/** The card processor's fees; throws for accounts whose fees are unknown. */
export const findProcessingFee = (accountCountry: string, settlementCurrency: string) => {
  const fee = ProcessingFeeTable[accountCountry]?.[settlementCurrency]
  if (fee) return fee
  throw new Error(`unsupported fee structure: ${accountCountry}, ${settlementCurrency}`)
}
