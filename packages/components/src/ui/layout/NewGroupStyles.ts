import {StyleSheet} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'

const {SPACING} = StyleConstants

/** Styles for a step in a series of screens. */
export const NewGroupStyles = StyleSheet.create({
  backButton: ViewStyles.Row,
  bottomNav: {alignItems: 'center', padding: SPACING / 2, width: '100%'},
  description: {...TextStyles.body1, marginBottom: SPACING, marginTop: SPACING / 2},
  inputLabel: {...TextStyles.body1, ...TextStyles.medium, color: NewPalette.grey[950]},
  screen: {backgroundColor: NewPalette.bg, flex: 1, padding: SPACING},
  step: {...TextStyles.subtitle1, marginTop: SPACING},
  title: {...TextStyles.h5, marginTop: SPACING / 2},
})
