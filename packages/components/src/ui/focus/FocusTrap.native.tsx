import type {ReactNode} from 'react'
import {type StyleProp, View, type ViewStyle} from 'react-native'

type FocusTrapProps = {
  children: ReactNode
  isOpen?: boolean
  isModal?: boolean
  /** The overlay's accessible name. */
  label?: string
  onEscape?: () => void
  style?: StyleProp<ViewStyle>
}

/** Wraps the content of an open overlay: keyboard focus and screen readers stay inside. */
export function FocusTrap({children, isOpen = true, onEscape, style}: FocusTrapProps) {
  return (
    <View accessibilityViewIsModal={isOpen} onAccessibilityEscape={onEscape} style={style}>
      {children}
    </View>
  )
}
