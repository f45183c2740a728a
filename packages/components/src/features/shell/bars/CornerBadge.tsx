/*
 * Hangs a tiny green badge over the top right corner of the parent it is placed in. The caller's
 * `style` comes last, so it can move the badge to another edge.
 */
import {type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {NewPalette} from '@/ui/look/palette'

type CornerBadgeProps = {style?: StyleProp<ViewStyle>; value: number | string}

/** A badge on the corner of an icon or picture. */
export const CornerBadge = ({style, value}: CornerBadgeProps) => (
  <GreenBadge containerStyle={[styles.badge, style]} size="tiny" value={value} />
)

const styles = StyleSheet.create({
  badge: {
    borderColor: NewPalette.bg,
    borderWidth: 2,
    boxSizing: 'content-box',
    position: 'absolute',
    right: -8,
    top: -8,
  },
})
