import {StyleSheet} from 'react-native'
import {NewPalette} from '@/ui/look/palette'

export const SharedStyles = StyleSheet.create({
  /** Root view of most screens. */
  screenContainer: {backgroundColor: NewPalette.bg, flex: 1},
})
