import {Pressable, type StyleProp, Text, type TextStyle, View, type ViewStyle} from 'react-native'
import {Checkbox} from 'react-native-paper'
import {TextStyles} from '../look/textStyles'
import {ViewStyles} from '../look/viewStyles'

type ZorviCheckboxProps = {
  checked: boolean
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
    // The box speaks for the row, which only makes it easier to hit.
    <Pressable accessible={false} onPress={onPress} style={ViewStyles.Row} tabIndex={-1}>
      <View style={style}>
        <Checkbox.Android
          accessibilityLabel={label || undefined}
          aria-checked={checked}
          disabled={disabled}
          onPress={onPress}
          status={checked ? 'checked' : 'unchecked'}
          testID={testID}
        />
      </View>
      {label !== '' && <Text style={[TextStyles.body2, labelStyle]}>{label}</Text>}
    </Pressable>
  )
}
