import {StyleSheet, Text, View} from 'react-native'
import {RadioButton} from 'react-native-paper'
import {MaterialTheme} from '../look/MaterialTheme'
import {NewPalette} from '../look/palette'
import {TextStyles} from '../look/textStyles'
import {ChoicePressable} from './ChoicePressable'

type ZorviRadioButtonProps<Value> = {
  disabled?: boolean
  label?: string
  onPress: () => void
  selectedValue?: Value
  testID?: string
  value: Value
}

// The row is the control; in a browser the drawn button would be a second stop for the keyboard.
const drawnOnly: object = {tabIndex: -1}

/** The caller sets its chosen value in `onPress`. */
export function ZorviRadioButton<Value>({
  disabled = false,
  label,
  onPress,
  selectedValue,
  testID,
  value,
}: ZorviRadioButtonProps<Value>) {
  const isChecked = selectedValue === value
  return (
    <ChoicePressable
      disabled={disabled}
      isChosen={isChecked}
      onPress={onPress}
      role="radio"
      style={styles.row}
      testID={testID}
    >
      <View aria-hidden style={styles.button}>
        <MaterialTheme>
          <RadioButton.Android
            {...drawnOnly}
            color={NewPalette.secondary.base}
            disabled={disabled}
            status={isChecked ? 'checked' : 'unchecked'}
            value=""
          />
        </MaterialTheme>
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
  button: {pointerEvents: 'none'},
  label: {...TextStyles.body1, flexShrink: 1, marginTop: 5},
  row: {alignItems: 'flex-start', flexDirection: 'row'},
})
