import {isEmailAddress} from '@/model/auth/isEmailAddress'

/** Mail programs copy recipients with a name, which may be an address too: "Lee, Ada" <ada@example.com>. */
const namedAddress = /(?:"[^"]*"|[^\s,;、，；<>]+)? *<([^\s<>]+@[^\s<>]+)>/g

/** Splits entered text into e-mail addresses. Valid ones are converted to lower case, without duplicates. */
export const splitAddresses = (text: string) => {
  const addresses = text.replace(namedAddress, ' $1 ')
  const hasNames = addresses !== text
  const pieces = addresses
    .split(/[\s,;、，；]/)
    .filter(piece => (hasNames ? piece.includes('@') : piece))
  return {
    invalid: pieces.filter(piece => !isEmailAddress(piece)),
    valid: [...new Set(pieces.filter(isEmailAddress).map(address => address.toLowerCase()))],
  }
}
