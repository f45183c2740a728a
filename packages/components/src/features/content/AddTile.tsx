import Plus from 'lucide-react-native/icons/plus'
import {type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type AddTileProps = {label: string; onPress: () => void; style?: StyleProp<ViewStyle>}

/** Shown in an empty list to users who may add items. */
export function AddTile({label, onPress, style}: AddTileProps) {
  return (
    <FadingPressable onPress={onPress} role="button" style={[styles.tile, style]}>
      <Plus color={NewPalette.grey[500]} size={16} />
      <ZorviTypography color={NewPalette.grey[500]}>{label}</ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  tile: {
    alignItems: 'center',
    borderColor: NewPalette.grey[500],
    borderRadius: StyleConstants.ROUNDNESS,
    borderStyle: 'dashed',
    borderWidth: 1,
    gap: 4,
    justifyContent: 'center',
    padding: StyleConstants.SPACING,
  },
})
