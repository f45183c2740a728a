/** Calling codes after which a leading zero is part of the number, as in Italy. */
const keepsZero = /^\+(?:39|225|226|229|242|378|379)/

export const callingCode = /^\+(?:1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})/

/**
 * Normalizes an international number. People often include the leading zero of national calls: "+81
 * 090-1234-5678" is the same number as "+81 90-1234-5678".
 */
export const normalizePhoneNumber = (phoneNumber: string) => {
  const dialled = phoneNumber.replace(/[^\d+]/g, '')
  const [code = ''] = callingCode.exec(dialled) ?? []
  const national = dialled.slice(code.length)
  return keepsZero.test(dialled) ? dialled : code + national.replace(/^0/, '')
}

/** Adds the calling code of `sameCountryNumber`, a number from the same country, to a national number. */
export const addCallingCode = (phoneNumber: string, sameCountryNumber: string) => {
  const [code = ''] = callingCode.exec(sameCountryNumber) ?? []
  return code && normalizePhoneNumber(code + phoneNumber.replace(/\D/g, ''))
}
