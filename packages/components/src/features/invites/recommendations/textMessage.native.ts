import {Linking, Platform} from 'react-native'

/** Opens the phone's messaging app with the message filled in. */
export const composeTextMessage = async (phoneNumber: string, body: string): Promise<void> => {
  const separator = Platform.OS === 'android' ? '?' : '&'
  // Numbers in the address book can contain spaces and brackets, which iOS rejects in `sms:` links.
  const digits = phoneNumber
    .normalize('NFKC')
    // The "(0)" in "+44 (0)20 …" isn't dialed together with the country code.
    .replace(/(\+.*)\(0\)/, '$1')
    .replace(/[^+\d]/g, '')
  await Linking.openURL(`sms:${digits}${separator}body=${encodeURIComponent(body)}`)
}
