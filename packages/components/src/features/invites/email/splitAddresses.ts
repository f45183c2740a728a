import {isEmailAddress} from '@/model/auth/isEmailAddress'

/** What somebody typed or pasted, in the order of the text, each mailbox once. */
export const splitAddresses = (text: string) => {
  const pieces = text.split(/[\s,;、，；]/).filter(Boolean)
  return {
    invalid: pieces.filter(piece => !isEmailAddress(piece)),
    valid: [...new Set(pieces.filter(isEmailAddress).map(address => address.toLowerCase()))],
  }
}
