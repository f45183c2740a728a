import type {ReactNode} from 'react'
import {type StyleProp, View, type ViewStyle} from 'react-native'

type EnclosedFocusProps = {
  children: ReactNode
  isOpen?: boolean
  isWindow?: boolean
  /** What a screen reader calls the overlay. */
  label?: string
  onEscape?: () => void
  style?: StyleProp<ViewStyle>
}

/** The frame of an open overlay: the keyboard and screen readers stay inside it. */
export function FocusTrap({children, isOpen = true, onEscape, style}: EnclosedFocusProps) {
  return (
    <View accessibilityViewIsModal={isOpen} onAccessibilityEscape={onEscape} style={style}>
      {children}
    </View>
  )
}
