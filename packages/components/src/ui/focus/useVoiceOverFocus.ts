import {useEffect, useRef} from 'react'
import {AccessibilityInfo, type HostInstance, Platform, TextInput} from 'react-native'

/** In ms; longer than the opening animations. VoiceOver can't move to what is still outside the screen. */
const openingTime = 500

/**
 * Moves VoiceOver to a view when it opens, unless a field has the focus. iOS only does that itself for screens
 * and for React Native's Modal.
 */
export const useVoiceOverFocus = (isOpen: boolean) => {
  const view = useRef<HostInstance>(null)
  useEffect(() => {
    if (Platform.OS !== 'ios' || !isOpen) return undefined
    const timer = setTimeout(() => {
      if (!view.current || TextInput.State.currentlyFocusedInput()) return
      AccessibilityInfo.sendAccessibilityEvent(view.current, 'focus')
    }, openingTime)
    return () => clearTimeout(timer)
  }, [isOpen])
  return view
}
