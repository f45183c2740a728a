import {type ReactNode, useEffect, useRef} from 'react'
import {
  AccessibilityInfo,
  type HostInstance,
  Platform,
  type StyleProp,
  TextInput,
  View,
  type ViewStyle,
} from 'react-native'

type FocusTrapProps = {
  children: ReactNode
  isOpen?: boolean
  /** Inside a React Native Modal, where iOS moves VoiceOver itself. */
  isModal?: boolean
  /** The overlay's accessible name. */
  label?: string
  onEscape?: () => void
  style?: StyleProp<ViewStyle>
}

/** In ms; longer than the opening animations. VoiceOver can't move to what is still outside the screen. */
const openingTime = 500

/** Wraps the content of an open overlay: keyboard focus and screen readers stay inside. */
export function FocusTrap({
  children,
  isModal = false,
  isOpen = true,
  onEscape,
  style,
}: FocusTrapProps) {
  const frame = useRef<HostInstance>(null)
  useEffect(() => {
    if (Platform.OS !== 'ios' || isModal || !isOpen) return undefined
    const timer = setTimeout(() => {
      const hasFocusedField = Boolean(TextInput.State.currentlyFocusedInput())
      if (frame.current && !hasFocusedField) {
        AccessibilityInfo.sendAccessibilityEvent(frame.current, 'focus')
      }
    }, openingTime)
    return () => clearTimeout(timer)
  }, [isModal, isOpen])
  return (
    <View
      accessibilityViewIsModal={isOpen}
      onAccessibilityEscape={onEscape}
      ref={frame}
      style={style}
    >
      {children}
    </View>
  )
}
