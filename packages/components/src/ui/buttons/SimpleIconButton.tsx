import {Pressable, type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {getHitSlop} from '@/ui/look/touchTarget'
import type {ButtonIcon} from './NewZorviButton'
import {usePress} from './usePress'

type SimpleIconButtonProps = {
  Icon: ButtonIcon
  accessibilityLabel?: string
  'aria-expanded'?: boolean
  color?: string
  /** Extends the touch area on each side of the icon. Default: up to the minimum size of a touch target. */
  hitSlop?: number
  onPress?: () => void
  size?: number
  style?: StyleProp<ViewStyle>
  testID?: string
}

export function SimpleIconButton({
  Icon,
  accessibilityLabel,
  'aria-expanded': isExpanded,
  color = NewPalette.fg,
  size = 40,
  hitSlop = getHitSlop(size),
  onPress,
  style,
  testID,
}: SimpleIconButtonProps) {
  const press = usePress(onPress && (() => onPress()))
  // React Native Web ignores `hitSlop`: padding with a negative margin has the same effect.
  const touchSize = size + 2 * hitSlop
  return (
    <Pressable
      accessibilityLabel={accessibilityLabel}
      aria-expanded={isExpanded}
      onPress={press}
      role="button"
      style={[styles.button, {height: touchSize, margin: -hitSlop, width: touchSize}, style]}
      testID={testID}
    >
      <Icon color={color} size={size} />
    </Pressable>
  )
}

const styles = StyleSheet.create({button: {alignItems: 'center', justifyContent: 'center'}})
