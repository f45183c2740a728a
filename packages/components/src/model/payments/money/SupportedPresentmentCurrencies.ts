type PresentmentCurrency = {
  /** Used to estimate fees while the countries of the account and the card are unknown. */
  defaultCountry: string
  /** in the smallest unit, like all amounts */
  fixedPlatformFee: number
  flag: string
  minimumCharge: number
  /** The currency has no smaller unit, so amounts are not divided by 100. */
  zeroDecimal?: true
}

/** The currencies in which groups can charge members, in the order shown. */
export const SupportedPresentmentCurrencies: Readonly<Record<string, PresentmentCurrency>> = {
  usd: {defaultCountry: 'US', fixedPlatformFee: 59, flag: '🇺🇸', minimumCharge: 50},
  aud: {defaultCountry: 'AU', fixedPlatformFee: 89, flag: '🇦🇺', minimumCharge: 50},
  cad: {defaultCountry: 'CA', fixedPlatformFee: 79, flag: '🇨🇦', minimumCharge: 50},
  chf: {defaultCountry: 'CH', fixedPlatformFee: 49, flag: '🇨🇭', minimumCharge: 50},
  cop: {defaultCountry: 'CO', fixedPlatformFee: 200000, flag: '🇨🇴', minimumCharge: 200000},
  eur: {defaultCountry: 'FR', fixedPlatformFee: 59, flag: '🇪🇺', minimumCharge: 50},
  gbp: {defaultCountry: 'GB', fixedPlatformFee: 49, flag: '🇬🇧', minimumCharge: 30},
  hkd: {defaultCountry: 'HK', fixedPlatformFee: 460, flag: '🇭🇰', minimumCharge: 400},
  jpy: {
    defaultCountry: 'JP',
    fixedPlatformFee: 89,
    flag: '🇯🇵',
    minimumCharge: 50,
    zeroDecimal: true,
  },
  mxn: {defaultCountry: 'MX', fixedPlatformFee: 1000, flag: '🇲🇽', minimumCharge: 999},
}
