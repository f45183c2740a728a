import {type StyleProp, Text, type TextStyle, View, type ViewStyle} from 'react-native'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ChoicePressable} from './ChoicePressable'
import {TickBox} from './TickBox'

type ZorviCheckboxProps = {
  checked: boolean
  /** Only greys the box; the row can still be pressed. */
  disabled?: boolean
  label?: string
  labelStyle?: StyleProp<TextStyle>
  onPress?: () => void
  style?: StyleProp<ViewStyle>
  testID?: string
}

export function ZorviCheckbox({
  checked,
  disabled = false,
  label = '',
  labelStyle,
  onPress,
  style,
  testID,
}: ZorviCheckboxProps) {
  return (
    <ChoicePressable
      accessibilityLabel={label || undefined}
      aria-disabled={disabled}
      isChosen={checked}
      onPress={onPress}
      role="checkbox"
      style={ViewStyles.Row}
      testID={testID}
    >
      <View style={style}>
        <TickBox disabled={disabled} isChecked={checked} />
      </View>
      {label !== '' && <Text style={[TextStyles.body2, labelStyle]}>{label}</Text>}
    </ChoicePressable>
  )
}
