import {isEmailAddress} from '@/model/auth/isEmailAddress'

/** What somebody typed or pasted, in the order of the text. */
export const splitAddresses = (text: string) => {
  const pieces = text.split(/[\s,;、，；]/).filter(Boolean)
  return {
    invalid: pieces.filter(piece => !isEmailAddress(piece)),
    valid: pieces.filter(isEmailAddress),
  }
}
