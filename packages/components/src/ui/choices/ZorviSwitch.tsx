import {Keyboard, Platform, StyleSheet} from 'react-native'
import {Switch} from 'react-native-paper'
import {MaterialTheme} from '@/ui/look/MaterialTheme'
import {NewPalette} from '@/ui/look/palette'

type ZorviSwitchProps = {
  accessibilityLabel?: string
  disabled?: boolean
  onChange: (value: boolean) => void
  testID?: string
  value: boolean
}

/** Controlled: the switch only moves when `value` changes. */
export function ZorviSwitch({disabled, onChange, ...switchProps}: ZorviSwitchProps) {
  // iOS and Android dim a disabled switch themselves.
  const isGrey = disabled && Platform.OS === 'web'
  const handleChange = (value: boolean) => {
    Keyboard.dismiss()
    onChange(value)
  }
  return (
    <MaterialTheme>
      <Switch
        {...switchProps}
        color={isGrey ? NewPalette.grey[500] : NewPalette.secondary.base}
        disabled={disabled}
        onValueChange={handleChange}
        style={styles.aligned}
      />
    </MaterialTheme>
  )
}

// On iOS, React Native would align the switch to the top of its row.
const styles = StyleSheet.create({aligned: {alignSelf: 'auto'}})
