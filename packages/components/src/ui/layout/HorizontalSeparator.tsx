import {type StyleProp, View, type ViewStyle} from 'react-native'
import {NewPalette} from '../look/palette'
import {StyleConstants} from '../look/styleConstants'

type HorizontalSeparatorProps = {
  color?: string
  /** The room above and below the line. */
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
      style={[{backgroundColor: color, height: 1, marginVertical: size, width: '100%'}, style]}
    />
  )
}
