import {StyleSheet} from 'react-native'
import {NewPalette} from '@/ui/look/palette'

export const SharedStyles = StyleSheet.create({
  /** The root view of most screens. */
  screenContainer: {backgroundColor: NewPalette.bg, flex: 1},
})
