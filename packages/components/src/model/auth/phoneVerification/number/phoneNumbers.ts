import {CountryDetailsByCode, CountryList} from './countryTable'
import {toDialledNumber} from './normalizePhoneNumber'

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

/**
 * Mask for the phone number field: a RegExp for each digit, and literal separators. Texts that start like an
 * international number have room for any number, until the user has typed enough to recognize its country.
 */
export const fieldMaskFor = (countryCode: string, text = '') => {
  const [prefix] = /^(?:\+|00)/.exec(text) ?? []
  const format = prefix ? anyNumber : (MaskByCountry[countryCode] ?? anyNumber)
  const mask = [...format].map(sign => (sign === '#' ? /\d/ : sign))
  return prefix === '+' ? [/\+/, ...mask] : mask
}

/**
 * Returns the digits of a text. Japanese keyboards enter full-width digits, which NFKC converts.
 */
export const digitsOf = (text: string) => text.normalize('NFKC').replace(/\D/g, '')

const callingCodeOf = (countryCode: string) =>
  digitsOf(CountryDetailsByCode[countryCode]?.countryCallingCode ?? '')

/** Prefixes of national calls for which these countries' masks have no room. */
const prefixesOutsideMask: Partial<Record<string, RegExp>> = {
  // Also removes the code of a phone company, which Brazilians dial after the zero.
  BR: /^(?:0(?:\d\d)?|55)(?=\d{11}$)/,
  CA: /^1(?=\d{10})/,
  NL: /^0(?=[1-9]\d{8})/,
  US: /^1(?=\d{10})/,
}

const fitIntoMask = (digits: string, countryCode: string) =>
  digits.replace(prefixesOutsideMask[countryCode] ?? '', '')

/** Pasted and autofilled numbers often include the calling code that the field already shows. */
export const withoutCallingCode = (text: string, countryCode: string) => {
  const callingCode = callingCodeOf(countryCode)
  const dialled = toDialledNumber(text)
  const isOwn = callingCode !== '' && dialled.startsWith(`+${callingCode}`)
  if (dialled.startsWith('+') && !isOwn) return dialled
  return fitIntoMask(isOwn ? dialled.slice(callingCode.length + 1) : dialled, countryCode)
}

/**
 * If a pasted number has another country's calling code, returns that country and the national
 * number.
 */
export const readForeignNumber = (text: string, countryCode: string) => {
  const dialled = toDialledNumber(text)
  const digits = digitsOf(dialled)
  const ownCode = callingCodeOf(countryCode)
  if (!dialled.startsWith('+') || (ownCode && digits.startsWith(ownCode))) return undefined
  // Several countries share the calling code "1"; most such numbers are from the US.
  const [country] = ['US', ...CountryList.map(row => row.countryCode)]
    .filter(code => digits.startsWith(callingCodeOf(code)))
    .sort((one, other) => callingCodeOf(other).length - callingCodeOf(one).length)
  if (country) {
    const nationalNumber = digits.slice(callingCodeOf(country).length)
    return {countryCode: country, nationalNumber: fitIntoMask(nationalNumber, country)}
  }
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
