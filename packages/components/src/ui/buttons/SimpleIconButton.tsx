import {Pressable, type StyleProp, type ViewStyle} from 'react-native'
import {NewPalette} from '../look/palette'
import type {ButtonIcon} from './NewZorviButton'
import {usePress} from './usePress'

type SimpleIconButtonProps = {
  Icon: ButtonIcon
  accessibilityLabel?: string
  'aria-expanded'?: boolean
  color?: string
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
  hitSlop = 8,
  onPress,
  size = 40,
  style,
  testID,
}: SimpleIconButtonProps) {
  const press = usePress(onPress && (() => onPress()))
  return (
    <Pressable
      accessibilityLabel={accessibilityLabel}
      aria-expanded={isExpanded}
      hitSlop={hitSlop}
      onPress={press}
      role="button"
      style={[{alignItems: 'center', height: size, justifyContent: 'center', width: size}, style]}
      testID={testID}
    >
      <Icon color={color} size={size} />
    </Pressable>
  )
}
