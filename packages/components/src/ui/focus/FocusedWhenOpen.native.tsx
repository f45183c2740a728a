import type {ReactNode} from 'react'
import {type StyleProp, View, type ViewStyle} from 'react-native'

type FocusedWhenOpenProps = {
  children: ReactNode
  isMain?: boolean
  isOpen: boolean
  style?: StyleProp<ViewStyle>
}

/** A phone's screen reader goes to what opens by itself. */
export const FocusedWhenOpen = ({children, style}: FocusedWhenOpenProps) => (
  <View style={style}>{children}</View>
)
