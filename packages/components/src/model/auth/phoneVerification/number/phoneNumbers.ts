import {CountryDetailsByCode, CountryList} from './countryTable'

/** No country selected: the user selects one, or enters the number with its calling code. */
export const otherCountry = '_OTHER_'

const anyNumber = '#'.repeat(24)

/** Formats of national numbers; each "#" is a digit. */
export const MaskByCountry: Readonly<Partial<Record<string, string>>> = {
  AT: '### ############',
  AU: '#### ### ###',
  BE: '#### ## ## ##',
  BR: '## #####-####',
  CA: '(###) ###-####',
  CH: '### ### ## ##',
  CO: '### #######',
  ES: '### ### ###',
  FR: '## ## ## ## ##',
  GB: '### #### ####',
  HK: '#### ####',
  IE: '### ### ####',
  IT: '### #######',
  NL: '## #######',
  US: '(###) ###-####',
  _DEFAULT_: anyNumber,
}

/** Mask for the phone number field: a RegExp for each digit, and literal separators. */
export const fieldMaskFor = (countryCode: string) =>
  [...(MaskByCountry[countryCode] ?? anyNumber)].map(sign => (sign === '#' ? /\d/ : sign))

/**
 * Returns the digits of a text. Japanese keyboards enter full-width digits, which NFKC converts.
 */
export const digitsOf = (text: string) => text.normalize('NFKC').replace(/\D/g, '')

/** Pasted and autofilled numbers often include the calling code that the field already shows. */
export const withoutCallingCode = (text: string, countryCode: string) => {
  const digits = digitsOf(text)
  const callingCode = digitsOf(CountryDetailsByCode[countryCode]?.countryCallingCode ?? '')
  const isInternational = text.normalize('NFKC').trimStart().startsWith('+')
  return isInternational && digits.startsWith(callingCode)
    ? digits.slice(callingCode.length)
    : digits
}

/**
 * If a pasted number has another country's calling code, returns that country and the national
 * number.
 */
export const readForeignNumber = (text: string, countryCode: string) => {
  const digits = digitsOf(text)
  const codeOf = (code: string) => digitsOf(CountryDetailsByCode[code]?.countryCallingCode ?? '')
  const isInternational = text.normalize('NFKC').trimStart().startsWith('+')
  const ownCode = codeOf(countryCode)
  if (!isInternational || (ownCode && digits.startsWith(ownCode))) return undefined
  // Several countries share the calling code "1"; most such numbers are from the US.
  const [country] = ['US', ...CountryList.map(row => row.countryCode)]
    .filter(code => digits.startsWith(codeOf(code)))
    .sort((one, other) => codeOf(other).length - codeOf(one).length)
  if (country) return {countryCode: country, nationalNumber: digits.slice(codeOf(country).length)}
  // With up to three digits, the user may still be typing the calling code.
  return digits.length > 3 ? {countryCode: otherCountry, nationalNumber: digits} : undefined
}

export const internationalNumber = (countryCode: string, nationalNumber: string) =>
  `+${CountryDetailsByCode[countryCode]?.countryCallingCode ?? ''}${nationalNumber}`

/** Splits a stored international number into country and national number. */
export const splitPhoneNumber = (phoneNumber: string) => {
  const digits = phoneNumber.replace('+', '')
  const country = CountryList.find(({countryCallingCode}) => digits.startsWith(countryCallingCode))
  return {
    country: country?.countryCode ?? 'US',
    nationalNumber: digits.slice(country?.countryCallingCode.length ?? 0),
  }
}
