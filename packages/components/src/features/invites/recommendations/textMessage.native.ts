import {Linking, Platform} from 'react-native'

/** Opens the phone's own app for texts, with the message written. */
export const composeTextMessage = async (phoneNumber: string, body: string): Promise<void> => {
  const separator = Platform.OS === 'android' ? '?' : '&'
  await Linking.openURL(`sms:${phoneNumber}${separator}body=${encodeURIComponent(body)}`)
}
