import {useEffect} from 'react'
import {AccessibilityInfo, Platform} from 'react-native'

/** Elsewhere a live region is read aloud by itself. */
export const useAnnouncement = (message: string) => {
  useEffect(() => {
    if (Platform.OS === 'ios' && message) AccessibilityInfo.announceForAccessibility(message)
  }, [message])
}
