import {Linking, Platform} from 'react-native'
import {normalizePhoneNumber} from '@/model/auth/phoneVerification/number/normalizePhoneNumber'

/** Opens the phone's messaging app with the message filled in. */
export const composeTextMessage = async (phoneNumber: string, body: string): Promise<void> => {
  const separator = Platform.OS === 'android' ? '?' : '&'
  // Numbers in the address book can contain spaces and brackets, which iOS rejects in `sms:` links.
  const digits = phoneNumber.normalize('NFKC').replace(/[^+\d]/g, '')
  // Prefixes such as "00" depend on the country that the user is in, so they stay.
  const number = digits.startsWith('+') ? normalizePhoneNumber(digits) : digits
  await Linking.openURL(`sms:${number}${separator}body=${encodeURIComponent(body)}`)
}
