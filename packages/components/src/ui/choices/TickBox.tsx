import {StyleSheet} from 'react-native'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {controlColor} from './controlColor'

type TickBoxProps = {disabled?: boolean; isChecked: boolean}

/** The checkbox icon; the row around it handles presses and accessibility. */
export const TickBox = ({disabled = false, isChecked}: TickBoxProps) => (
  <MaterialIcon
    allowFontScaling={false}
    color={controlColor(isChecked, disabled)}
    name={isChecked ? 'checkbox-marked' : 'checkbox-blank-outline'}
    size={24}
    style={styles.box}
  />
)

const styles = StyleSheet.create({box: {padding: 6}})
