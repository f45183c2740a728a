import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'

/** A dot on the top right corner of its parent. */
export const NotificationDot = ({style}: {style?: StyleProp<ViewStyle>}) => (
  <View style={[styles.dot, style]} />
)

const styles = StyleSheet.create({
  dot: {
    backgroundColor: NewPalette.error.base,
    borderColor: NewPalette.bg,
    borderRadius: 500,
    borderWidth: 2,
    height: StyleConstants.SPACING,
    position: 'absolute',
    right: -4,
    top: -4,
    width: StyleConstants.SPACING,
    zIndex: 1,
  },
})
