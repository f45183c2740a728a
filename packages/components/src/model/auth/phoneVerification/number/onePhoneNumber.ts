/** After these calling codes a first zero belongs to the number, as in Italy. */
const keepsZero = /^\+(?:39|225|226|229|242|378|379)/

const callingCode = /^\+(?:1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})/

/**
 * The one form of an international number: "+81 090-1234-5678" is the same phone as
 * "+81 90-1234-5678", where people write the zero that they dial at home.
 */
export const onePhoneNumber = (phoneNumber: string) => {
  const dialled = phoneNumber.replace(/[^\d+]/g, '')
  const [code = ''] = callingCode.exec(dialled) ?? []
  const national = dialled.slice(code.length)
  return keepsZero.test(dialled) ? dialled : code + national.replace(/^0/, '')
}

/** A number as people write it at home, given that of somebody in the same country. */
export const fromSameCountry = (phoneNumber: string, neighbour: string) => {
  const [code = ''] = callingCode.exec(neighbour) ?? []
  return code && onePhoneNumber(code + phoneNumber.replace(/\D/g, ''))
}
