import {isEmailAddress} from '@/model/auth/isEmailAddress'

/** Mail programs copy recipients with a name, which may be an address too: "Lee, Ada" <ada@example.com>. */
const namedAddress = /(?:"[^"]*"|[^\s,;、<>]+)? *<([^\s<>]+@[^\s<>]+)>/g

/** What surrounds addresses that were copied from a text or a link, such as "(ada@example.com)." */
const surroundings = /^(?:mailto:|["'(])+|["').]+$/g

/** Other words without "@" belong to the names between addresses, such as "Dr.Kim". */
const mistypedAddress = /\.[a-z]{2,}$/

/** Splits entered text into e-mail addresses. Valid ones are converted to lower case, without duplicates. */
export const splitAddresses = (text: string) => {
  // Converts full-width characters and curly apostrophes, and removes invisible characters.
  const plainText = text
    .normalize('NFKC')
    .replace(/\p{Cf}/gu, '')
    .replaceAll('’', "'")
  const addresses = plainText.replace(namedAddress, ' $1 ')
  // Tabs separate the columns of a spreadsheet. Without any address, all words are reported as invalid.
  const hasNames = addresses !== plainText || (plainText.includes('\t') && plainText.includes('@'))
  const pieces = addresses
    .split(/[\s,;、]/)
    .map(piece => piece.replace(surroundings, ''))
    .filter(piece => (hasNames ? piece.includes('@') || mistypedAddress.test(piece) : piece))
  return {
    invalid: pieces.filter(piece => !isEmailAddress(piece)),
    valid: [...new Set(pieces.filter(isEmailAddress).map(address => address.toLowerCase()))],
  }
}
