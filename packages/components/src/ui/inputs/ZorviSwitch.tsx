import {Keyboard} from 'react-native'
import {Switch} from 'react-native-paper'
import {NewPalette} from '../look/palette'

type ZorviSwitchProps = {
  accessibilityLabel?: string
  disabled?: boolean
  onChange: (value: boolean) => void
  testID?: string
  value: boolean
}

/** Shows `value` and changes only when the caller passes a new one. */
export function ZorviSwitch({onChange, ...switchProps}: ZorviSwitchProps) {
  const handleChange = (value: boolean) => {
    Keyboard.dismiss()
    onChange(value)
  }
  return <Switch {...switchProps} color={NewPalette.secondary.base} onValueChange={handleChange} />
}
