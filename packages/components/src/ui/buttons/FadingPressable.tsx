import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native'
import {usePress} from './usePress'

export type FadingPressableProps = Omit<PressableProps, 'style'> & {style?: StyleProp<ViewStyle>}

/** A Pressable that fades while it is pressed. */
export function FadingPressable({onPress, style, ...pressableProps}: FadingPressableProps) {
  return (
    <Pressable
      {...pressableProps}
      onPress={usePress(onPress)}
      style={({pressed}) => [style, pressed && styles.pressed]}
    />
  )
}

const styles = StyleSheet.create({pressed: {opacity: 0.5}})
