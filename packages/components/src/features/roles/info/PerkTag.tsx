import {StyleSheet, View} from 'react-native'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** A perk of a role. */
export const PerkTag = ({Icon, text}: {Icon?: ButtonIcon; text: string}) => (
  <View style={styles.tag}>
    {Icon && <Icon color={NewPalette.grey[950]} size={16} />}
    <ZorviTypography color={NewPalette.grey[950]} variant="body2-medium">
      {text}
    </ZorviTypography>
  </View>
)

const styles = StyleSheet.create({
  tag: {
    ...ViewStyles.Row,
    backgroundColor: NewPalette.grey[100],
    borderRadius: StyleConstants.LESS_ROUNDNESS,
    gap: 4,
    padding: 8,
  },
})
