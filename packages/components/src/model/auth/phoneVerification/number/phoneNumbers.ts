import {CountryDetailsByCode, CountryList} from './countryTable'

/** Stands for "none yet": the person chooses, or writes the number with its calling code. */
export const otherCountry = '_OTHER_'

const anyNumber = '#'.repeat(24)

/** How numbers are written: each "#" is a digit, the rest stands between them. */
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

/** For the masked field: what each character must match, or what stands there. */
export const fieldMaskFor = (countryCode: string) =>
  [...(MaskByCountry[countryCode] ?? anyNumber)].map(sign => (sign === '#' ? /\d/ : sign))

/** Japanese keyboards write wide digits. */
export const digitsOf = (text: string) => text.normalize('NFKC').replace(/\D/g, '')

/** Copied and autofilled numbers often bring the calling code that already stands beside the field. */
export const withoutCallingCode = (text: string, countryCode: string) => {
  const digits = digitsOf(text)
  const callingCode = digitsOf(CountryDetailsByCode[countryCode]?.countryCallingCode ?? '')
  const isInternational = text.normalize('NFKC').trimStart().startsWith('+')
  return isInternational && digits.startsWith(callingCode)
    ? digits.slice(callingCode.length)
    : digits
}

/** The other country that a copied number names, if any, and the number as dialled there. */
export const readForeignNumber = (text: string, countryCode: string) => {
  const digits = digitsOf(text)
  const codeOf = (code: string) => digitsOf(CountryDetailsByCode[code]?.countryCallingCode ?? '')
  const isInternational = text.normalize('NFKC').trimStart().startsWith('+')
  const ownCode = codeOf(countryCode)
  if (!isInternational || (ownCode && digits.startsWith(ownCode))) return undefined
  // Of all that share "1", most numbers are of the first.
  const [country] = ['US', ...CountryList.map(row => row.countryCode)]
    .filter(code => digits.startsWith(codeOf(code)))
    .sort((one, other) => codeOf(other).length - codeOf(one).length)
  if (country) return {countryCode: country, nationalNumber: digits.slice(codeOf(country).length)}
  // A calling code on its way in may still become one of the list.
  return digits.length > 3 ? {countryCode: otherCountry, nationalNumber: digits} : undefined
}

export const internationalNumber = (countryCode: string, nationalNumber: string) =>
  `+${CountryDetailsByCode[countryCode]?.countryCallingCode ?? ''}${nationalNumber}`

/** Takes a stored international number apart. */
export const splitPhoneNumber = (phoneNumber: string) => {
  const digits = phoneNumber.replace('+', '')
  const country = CountryList.find(({countryCallingCode}) => digits.startsWith(countryCallingCode))
  return {
    country: country?.countryCode ?? 'US',
    nationalNumber: digits.slice(country?.countryCallingCode.length ?? 0),
  }
}
