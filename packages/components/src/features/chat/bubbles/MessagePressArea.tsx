import type {ReactNode} from 'react'
import {Pressable, type StyleProp, View, type ViewStyle} from 'react-native'

type PressAreaProps = {
  children: ReactNode
  isDisabled: boolean
  onLongPress?: () => void
  onPress?: () => void
  style: StyleProp<ViewStyle>
  testID?: string
}

/** Only what does something when it is pressed is a button. */
export function MessagePressArea({isDisabled, onLongPress, onPress, ...props}: PressAreaProps) {
  if (isDisabled || !onPress) return <View {...props} />
  return (
    <Pressable
      {...props}
      accessible={false}
      role="article"
      onLongPress={onLongPress}
      onPress={onPress}
    />
  )
}
