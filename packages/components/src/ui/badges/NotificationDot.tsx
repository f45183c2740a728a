import {StyleSheet, View} from 'react-native'
import {NewPalette} from '../look/palette'
import {StyleConstants} from '../look/styleConstants'

/** Sits on the top right corner of what holds it. */
export function NotificationDot() {
  return <View style={styles.dot} />
}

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
