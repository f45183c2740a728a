import {Alert} from 'react-native'

/** For errors that don't belong to a screen. The system shows the alert above everything else. */
export const showSystemAlert = (
  title: string,
  message: string,
  buttons?: {onPress?: () => void; text: string}[],
): void => Alert.alert(title, message, buttons)
