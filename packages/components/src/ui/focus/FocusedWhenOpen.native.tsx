import type {ReactNode} from 'react'
import {type StyleProp, View, type ViewStyle} from 'react-native'
import {useVoiceOverFocus} from './useVoiceOverFocus'

type FocusedWhenOpenProps = {
  children: ReactNode
  /** Whether this is a screen, where iOS moves VoiceOver itself. */
  isMain?: boolean
  isOpen: boolean
  style?: StyleProp<ViewStyle>
}

/** Moves the screen reader to content that opens. */
export function FocusedWhenOpen({children, isMain = false, isOpen, style}: FocusedWhenOpenProps) {
  const frame = useVoiceOverFocus(isOpen && !isMain)
  return (
    // React Native leaves out collapsable views that draw nothing.
    <View collapsable={false} ref={frame} style={style}>
      {children}
    </View>
  )
}
