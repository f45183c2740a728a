/** Calling codes after which a leading zero is part of the number, as in Italy. */
const keepsZero = /^\+(?:39|225|226|229|242|378|379)/

export const callingCode = /^\+(?:1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})/

/** Prefixes of national calls, by calling code. In other countries it's a zero, or there is none. */
const nationalPrefixes: Partial<Record<string, RegExp>> = {
  // Also removes a repeated area code: in our table, some calling codes include it, such as Jamaica's.
  '+1': /^(?:(\d{3})(?=1?\1))?1?(?=\d{10}$)/,
  '+36': /^06?/,
  '+370': /^[08](?=\d{8}$)/,
  // Until 2019, calls to mobile numbers needed one of these prefixes. Many address books still have them.
  '+52': /^(?:1|01|04[45])(?=\d{10}$)/,
}

/**
 * Returns the digits, with a plus sign if the number is international. In many countries, people dial "00"
 * for the plus sign, and in Australia "0011".
 */
export const toDialledNumber = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/[^\d+]/g, '')
    // Shorter texts may be a national number that the user is correcting.
    .replace(/^(?:0011|00(?!11))(?=\d{9})/, '+')

/**
 * Normalizes an international number. People often include the prefix of national calls: "+81
 * 090-1234-5678" is the same number as "+81 90-1234-5678". National numbers keep it.
 */
export const normalizePhoneNumber = (phoneNumber: string) => {
  const dialled = toDialledNumber(phoneNumber)
  const [code] = callingCode.exec(dialled) ?? []
  if (!code || keepsZero.test(dialled)) return dialled
  return code + dialled.slice(code.length).replace(nationalPrefixes[code] ?? /^0/, '')
}

/** Adds the calling code of `sameCountryNumber`, a number from the same country, to a national number. */
export const addCallingCode = (phoneNumber: string, sameCountryNumber: string) => {
  const [code = ''] = callingCode.exec(sameCountryNumber) ?? []
  return code && normalizePhoneNumber(code + phoneNumber.replace(/\D/g, ''))
}
