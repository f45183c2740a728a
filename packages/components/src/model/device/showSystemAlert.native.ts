import {Alert} from 'react-native'

/** For failures outside any screen: the phone shows them over whatever is open. */
export const showSystemAlert = (
  title: string,
  message: string,
  buttons?: {onPress?: () => void; text: string}[],
): void => Alert.alert(title, message, buttons)
