import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ChoicePressable} from './ChoicePressable'
import {TickBox} from './TickBox'

type NewZorviCheckboxProps = {
  checked?: boolean
  /** Only greys the box; the row can still be pressed. */
  disabled?: boolean
  label?: ReactNode
  labelStyle?: StyleProp<TextStyle>
  onPress?: () => void
  right?: ReactNode
  style?: StyleProp<ViewStyle>
  testID?: string
}

/** React Native Web omits `aria-disabled` from a button that can be pressed, unless this prop is set. */
const accessibilityDisabledProps = (accessibilityDisabled: boolean) => ({accessibilityDisabled})

export function NewZorviCheckbox({
  checked = false,
  disabled = false,
  label = '',
  labelStyle,
  onPress,
  right,
  style,
  testID,
}: NewZorviCheckboxProps) {
  return (
    <ChoicePressable
      aria-disabled={disabled}
      {...accessibilityDisabledProps(disabled)}
      isChosen={checked}
      onPress={onPress}
      role="checkbox"
      style={[styles.row, checked && styles.checked, style]}
      testID={testID}
    >
      <TickBox disabled={disabled} isChecked={checked} />
      {typeof label === 'string' ? (
        label !== '' && (
          <Text allowFontScaling={false} style={[styles.label, labelStyle]}>
            {label}
          </Text>
        )
      ) : (
        <View style={styles.element}>{label}</View>
      )}
      {right && <View style={styles.right}>{right}</View>}
    </ChoicePressable>
  )
}

const styles = StyleSheet.create({
  checked: {backgroundColor: NewPalette.grey[100]},
  element: {flexShrink: 1},
  label: {...TextStyles.body1, flexShrink: 1, marginLeft: 4},
  right: {marginLeft: 'auto'},
  row: {...ViewStyles.Row, borderRadius: StyleConstants.ROUNDNESS, padding: 8, width: '100%'},
})
