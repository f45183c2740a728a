import {use} from 'react'
import {Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {MaterialIcon, type MaterialIconName} from '@/ui/icons/MaterialIcon'
import {coverButtonSize, HeaderBackgroundContext} from '@/ui/layout/header/CoverFrame'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {getHitSlop} from '@/ui/look/touchTarget'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {ButtonIcon} from './NewZorviButton'
import {Spinner} from './Spinner'
import {useBusyPress} from './useBusyPress'

type ZorviIconButtonProps = {
  Icon?: ButtonIcon
  /** Needed if there is no visible label. */
  accessibilityLabel?: string
  /** Whether the menu or section that the button controls is open. */
  'aria-expanded'?: boolean
  backgroundColor?: string
  busy?: boolean
  /** The spinner's colour. */
  color?: string
  disabled?: boolean
  hitSlop?: number
  icon?: MaterialIconName
  iconColor?: string
  label?: string
  labelColor?: string
  onPress?: () => void
  /** Default: 40, or the size of the other header buttons if the button is on a cover image. */
  size?: number
  style?: StyleProp<ViewStyle>
  testID?: string
}

/** A round icon button with an optional label below. */
export function ZorviIconButton({
  Icon,
  accessibilityLabel,
  'aria-expanded': isExpanded,
  backgroundColor = NewPalette.grey[100],
  busy = false,
  color = NewPalette.fg,
  disabled = false,
  hitSlop,
  icon,
  iconColor = NewPalette.fg,
  label,
  labelColor = NewPalette.fg,
  onPress,
  size: ownSize,
  style,
  testID,
}: ZorviIconButtonProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const press = useBusyPress({busy, disabled, onPress})
  const headerBackground = use(HeaderBackgroundContext)
  const hasBackground = headerBackground === 'own'
  const size = ownSize ?? (headerBackground ? coverButtonSize : 40)
  const enabledColor = hasBackground ? NewPalette.fg : iconColor
  const shownIconColor = disabled ? NewPalette.grey[500] : enabledColor

  const renderIcon = () => {
    if (busy && !ANIMATIONS_DISABLED) return <Spinner color={color} />
    if (icon) return <MaterialIcon color={shownIconColor} name={icon} size={size * 0.55} />
    if (Icon) return <Icon color={shownIconColor} size={size * 0.6} />
    return <Text style={[TextStyles.h5, {color}]}>?</Text>
  }

  return (
    <Pressable
      {...press}
      accessibilityLabel={accessibilityLabel ?? label}
      aria-expanded={isExpanded}
      hitSlop={hitSlop ?? getHitSlop(size)}
      style={({pressed}) => [styles.button, pressed && styles.pressed, style]}
      testID={testID}
    >
      <View
        style={[
          styles.circle,
          !hasBackground && {backgroundColor},
          {borderRadius: size, height: size, width: size},
        ]}
      >
        {renderIcon()}
      </View>
      {label ? (
        <ZorviTypography
          align="center"
          color={disabled ? NewPalette.grey[500] : labelColor}
          numberOfLines={1}
          style={styles.label}
          variant="body2-medium"
        >
          {label}
        </ZorviTypography>
      ) : null}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {alignItems: 'center'},
  circle: {alignItems: 'center', justifyContent: 'center'},
  label: {marginTop: 4},
  pressed: {opacity: 0.5},
})
