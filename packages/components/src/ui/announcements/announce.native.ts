import {AccessibilityInfo, Platform} from 'react-native'

export const startAnnouncements = () => undefined

/** Reads text aloud that isn't in a live region. */
export const announceOnce = (message: string) => AccessibilityInfo.announceForAccessibility(message)

/** Android reads changes in live regions automatically; iOS has to be told. */
export const announce = (message: string) => {
  if (Platform.OS === 'ios') announceOnce(message)
  return () => undefined
}
