import {AccessibilityInfo, Platform} from 'react-native'

export const startAnnouncements = () => undefined

/** Reads aloud what no live region shows. */
export const announceUnseen = (message: string) =>
  AccessibilityInfo.announceForAccessibility(message)

/** Android reads what appears in a live region by itself. */
export const announce = (message: string) => {
  if (Platform.OS === 'ios') announceUnseen(message)
  return () => undefined
}
