import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native'

export type FadingPressableProps = Omit<PressableProps, 'style'> & {style?: StyleProp<ViewStyle>}

/** Answers the finger at once: pales while it is pressed. */
export function FadingPressable({style, ...pressableProps}: FadingPressableProps) {
  return <Pressable {...pressableProps} style={({pressed}) => [style, pressed && styles.pressed]} />
}

const styles = StyleSheet.create({pressed: {opacity: 0.5}})
