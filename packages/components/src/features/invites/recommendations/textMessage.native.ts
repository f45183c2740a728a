import {Linking, Platform} from 'react-native'

/** Opens the phone's own app for texts, with the message written. */
export const composeTextMessage = async (phoneNumber: string, body: string): Promise<void> => {
  const separator = Platform.OS === 'android' ? '?' : '&'
  // As it stands in the address book it has blanks and brackets, which iPhones take for no address.
  const digits = phoneNumber
    .normalize('NFKC')
    // "+44 (0)20 …": who dials from abroad leaves it out.
    .replace(/(\+.*)\(0\)/, '$1')
    .replace(/[^+\d]/g, '')
  await Linking.openURL(`sms:${digits}${separator}body=${encodeURIComponent(body)}`)
}
