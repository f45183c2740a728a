import EyeOff from 'lucide-react-native/icons/eye-off'
import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type PrivateBadgeProps = {
  iconColor?: string
  iconContainerStyle?: StyleProp<ViewStyle>
  iconSize?: number
  textStyle?: StyleProp<TextStyle>
  visible?: boolean
}

/** Marks content that only some members see. */
export function PrivateBadge({
  iconColor = NewPalette.bg,
  iconContainerStyle,
  iconSize = 8,
  textStyle,
  visible = false,
}: PrivateBadgeProps) {
  const {t} = useTranslation()
  if (!visible) return null
  return (
    <View style={styles.badge}>
      <View style={[styles.icon, iconContainerStyle]}>
        <EyeOff color={iconColor} size={iconSize} />
      </View>
      <ZorviTypography
        allowFontScaling={false}
        color={NewPalette.grey[990]}
        numberOfLines={1}
        style={textStyle}
        variant="body2-regular"
      >
        {t('shared:private')}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {...ViewStyles.Row, gap: 8},
  icon: {
    alignItems: 'center',
    backgroundColor: NewPalette.grey[950],
    height: 16,
    justifyContent: 'center',
    width: 16,
  },
})
