import {StyleSheet} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'

/** Styles that the group settings screens share. */
export const GroupSettingsStyles = StyleSheet.create({
  settingsDescription: {...TextStyles.body2, color: NewPalette.grey[500], lineHeight: 20},
  settingsTitle: {...TextStyles.body1, ...TextStyles[500], color: NewPalette.grey[990]},
})
