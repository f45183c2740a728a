import type {ReactNode} from 'react'
import {type StyleProp, View, type ViewStyle} from 'react-native'

type FocusedWhenOpenProps = {
  children: ReactNode
  isMain?: boolean
  isOpen: boolean
  style?: StyleProp<ViewStyle>
}

/** Screen readers on iOS and Android move to new content themselves. */
export const FocusedWhenOpen = ({children, style}: FocusedWhenOpenProps) => (
  <View style={style}>{children}</View>
)
