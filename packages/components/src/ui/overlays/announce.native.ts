import {AccessibilityInfo, Platform} from 'react-native'

export const startAnnouncements = () => undefined

/** Android reads what appears in a live region by itself. */
export const announce = (message: string) => {
  if (Platform.OS === 'ios') AccessibilityInfo.announceForAccessibility(message)
}
