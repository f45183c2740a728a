import {type ComponentType, type ReactNode, useState} from 'react'
import {
  Platform,
  Pressable,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette, isDarkPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {getHitSlop} from '@/ui/look/touchTarget'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Spinner} from './Spinner'
import {useBusyPress} from './useBusyPress'
import {usePressGuard} from './usePressGuard'

export type ButtonIcon = ComponentType<{color?: string; size?: number}>

export type NewZorviButtonProps = {
  IconLeft?: ButtonIcon
  IconRight?: ButtonIcon
  accessibilityLabel?: string
  badge?: ReactNode
  busy?: boolean
  color?: string
  debounce?: boolean
  disabled?: boolean
  height?: number
  label?: string
  labelColor?: string
  mode?: 'contained' | 'outlined' | 'text'
  onPress?: () => void
  size?: 'large' | 'medium' | 'minuscule' | 'small' | 'tiny'
  style?: StyleProp<ViewStyle>
  testID?: string
  textStyle?: StyleProp<TextStyle>
  width?: ViewStyle['width']
}

const sizes = {
  large: {fontSize: 16, height: 56},
  medium: {fontSize: 16, height: 48},
  minuscule: {fontSize: 12, height: 32},
  small: {fontSize: 16, height: 40},
  tiny: {fontSize: 14, height: 40},
}

// Allows for two lines. iOS and Android use the font's own line height; React Native Web needs a number.
const lineHeight = (fontSize: number) => (Platform.OS === 'web' ? fontSize * 1.2 : undefined)

const brandColors = [NewPalette.primary.base, NewPalette.secondary.base, NewPalette.error.base]

const resolveColors = (mode: string, color: string, isPressed: boolean) => {
  // `isDarkPalette` is set at start-up: the device's colour scheme may have changed since.
  const isBrandOnDark = isDarkPalette && brandColors.includes(color)
  switch (mode) {
    case 'outlined':
      return {
        background: NewPalette.bg,
        border: color,
        label: isBrandOnDark ? NewPalette.white : color,
      }
    case 'text':
      return {background: isPressed ? '#80808022' : 'transparent', label: color}
    default:
      return {background: color, label: isBrandOnDark ? NewPalette.white : NewPalette.bg}
  }
}

export function NewZorviButton({
  IconLeft,
  IconRight,
  accessibilityLabel,
  badge,
  busy = false,
  color = NewPalette.secondary.base,
  debounce = true,
  disabled = false,
  height,
  label,
  labelColor,
  mode = 'contained',
  onPress,
  size = 'small',
  style,
  testID,
  textStyle,
  width,
}: NewZorviButtonProps) {
  const [isPressed, setIsPressed] = useState(false)
  const guard = usePressGuard(1000)
  const press = useBusyPress({
    busy,
    disabled,
    guard: debounce ? guard : undefined,
    onPress,
  })
  const colors = resolveColors(mode, color, isPressed)
  const shownLabelColor = labelColor ?? colors.label
  const isInactive = disabled || busy
  const {fontSize, height: sizeHeight} = sizes[size] ?? sizes.small
  const labelSize = height ? 16 : fontSize
  const reach = getHitSlop(height ?? sizeHeight)

  return (
    <Pressable
      {...press}
      accessibilityLabel={accessibilityLabel ?? label}
      hitSlop={{bottom: reach, top: reach}}
      onPressIn={() => setIsPressed(true)}
      onPressOut={() => setIsPressed(false)}
      style={[
        styles.button,
        {
          backgroundColor: colors.background,
          borderColor: colors.border,
          borderWidth: colors.border ? 1 : 0,
          minHeight: height ?? sizeHeight,
          opacity: isPressed || isInactive ? 0.5 : 1,
          width,
        },
        style,
      ]}
      testID={testID}
    >
      {IconLeft && (
        <>
          <IconLeft color={shownLabelColor} size={16} />
          <Spacer size={8} />
        </>
      )}
      {busy ? (
        <Spinner color={shownLabelColor} />
      ) : (
        <ZorviTypography
          align="center"
          allowFontScaling={false}
          color={shownLabelColor}
          numberOfLines={2}
          selectable={false}
          style={[
            styles.label,
            {fontSize: labelSize, lineHeight: lineHeight(labelSize)},
            textStyle,
          ]}
          variant="body1-medium"
        >
          {label}
        </ZorviTypography>
      )}
      {badge && (
        <>
          <Spacer size={8} />
          {badge}
        </>
      )}
      {IconRight && (
        <>
          <Spacer size={8} />
          <IconRight color={shownLabelColor} size={16} />
        </>
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    ...ViewStyles.Row,
    borderRadius: StyleConstants.ROUNDNESS,
    justifyContent: 'center',
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: StyleConstants.SPACING / 2,
  },
  label: {flexShrink: 1},
})
