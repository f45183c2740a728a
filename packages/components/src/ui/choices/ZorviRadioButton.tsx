import {StyleSheet, Text, View} from 'react-native'
import {TextStyles} from '@/ui/look/textStyles'
import {ChoicePressable} from './ChoicePressable'
import {controlColor} from './controlColor'

type ZorviRadioButtonProps<Value> = {
  disabled?: boolean
  label?: string
  onPress: () => void
  selectedValue?: Value
  testID?: string
  value: Value
}

/** `onPress` should set `selectedValue`. */
export function ZorviRadioButton<Value>({
  disabled = false,
  label,
  onPress,
  selectedValue,
  testID,
  value,
}: ZorviRadioButtonProps<Value>) {
  const isChecked = selectedValue === value
  const color = controlColor(isChecked, disabled)
  return (
    <ChoicePressable
      disabled={disabled}
      isChosen={isChecked}
      onPress={onPress}
      role="radio"
      style={styles.row}
      testID={testID}
    >
      <View style={[styles.circle, {borderColor: color}]}>
        {isChecked && <View style={[styles.dot, {backgroundColor: color}]} />}
      </View>
      {label ? (
        <Text allowFontScaling={false} style={styles.label}>
          {label}
        </Text>
      ) : null}
    </ChoicePressable>
  )
}

const styles = StyleSheet.create({
  circle: {
    alignItems: 'center',
    borderRadius: 10,
    borderWidth: 2,
    height: 20,
    justifyContent: 'center',
    margin: 8,
    width: 20,
  },
  dot: {borderRadius: 5, height: 10, width: 10},
  label: {...TextStyles.body1, flexShrink: 1, marginTop: 5},
  row: {alignItems: 'flex-start', flexDirection: 'row'},
})
