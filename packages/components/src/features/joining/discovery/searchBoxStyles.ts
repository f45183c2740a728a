import {StyleSheet} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'

/** Shared by the buttons that open the search by place and by name. */
export const searchBoxStyles = StyleSheet.create({
  box: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[500],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    height: 48,
  },
  content: {
    ...ViewStyles.Row,
    flexGrow: 1,
    flexShrink: 1,
    gap: 8,
    height: '100%',
    paddingHorizontal: StyleConstants.SPACING - 4,
  },
  label: {flexShrink: 1},
})
