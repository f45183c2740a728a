import {type StyleProp, StyleSheet, type TextStyle, View} from 'react-native'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type EventBadgeProps = {
  backgroundColor?: string
  color?: string
  Icon?: ButtonIcon
  label?: string
  size?: number
  textStyle?: StyleProp<TextStyle>
}

/** A colored label on an event card. */
export function EventBadge({
  backgroundColor = NewPalette.primary.base,
  color = NewPalette.bg,
  Icon,
  label = '',
  size = 12,
  textStyle,
}: EventBadgeProps) {
  return (
    <View style={[styles.badge, {backgroundColor}]}>
      {Icon && <Icon color={color} size={size} />}
      <ZorviTypography
        allowFontScaling={false}
        color={color}
        ellipsizeMode="clip"
        numberOfLines={1}
        style={[styles.label, textStyle]}
        variant="caption-medium"
      >
        {label}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {
    ...ViewStyles.Row,
    borderRadius: StyleConstants.EXTRA_ROUNDNESS,
    gap: 4,
    padding: 4,
  },
  label: {marginRight: 4, textTransform: 'capitalize'},
})
