import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'

type HorizontalSeparatorProps = {
  color?: string
  /** Margin above and below the line. */
  size?: number
  style?: StyleProp<ViewStyle>
}

export function HorizontalSeparator({
  color = NewPalette.grey[100],
  size = StyleConstants.SPACING,
  style,
}: HorizontalSeparatorProps) {
  return (
    <View
      // Flattened, because React Native Web prefers `marginVertical` to a `margin` that the caller passes.
      style={StyleSheet.flatten([
        {backgroundColor: color, height: 1, marginVertical: size, width: '100%'},
        style,
      ])}
    />
  )
}
