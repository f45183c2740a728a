import type {ReactNode} from 'react'
import {type StyleProp, View, type ViewStyle} from 'react-native'
import {useVoiceOverFocus} from './useVoiceOverFocus'

type FocusTrapProps = {
  children: ReactNode
  isOpen?: boolean
  /** Inside a React Native Modal. */
  isModal?: boolean
  /** The overlay's accessible name. */
  label?: string
  onEscape?: () => void
  style?: StyleProp<ViewStyle>
}

/** Wraps the content of an open overlay: keyboard focus and screen readers stay inside. */
export function FocusTrap({
  children,
  isModal = false,
  isOpen = true,
  onEscape,
  style,
}: FocusTrapProps) {
  const frame = useVoiceOverFocus(isOpen && !isModal)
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
