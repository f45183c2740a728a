import {isEmailAddress} from '@/model/auth/isEmailAddress'

/** Splits entered text into e-mail addresses. Valid ones are converted to lower case, without duplicates. */
export const splitAddresses = (text: string) => {
  const pieces = text.split(/[\s,;、，；]/).filter(Boolean)
  return {
    invalid: pieces.filter(piece => !isEmailAddress(piece)),
    valid: [...new Set(pieces.filter(isEmailAddress).map(address => address.toLowerCase()))],
  }
}
