import {StyleSheet} from 'react-native'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {controlColor} from './controlColor'

type TickBoxProps = {disabled?: boolean; isTicked: boolean}

/** The checkbox icon; the row around it handles presses and accessibility. */
export const TickBox = ({disabled = false, isTicked}: TickBoxProps) => (
  <MaterialIcon
    allowFontScaling={false}
    color={controlColor(isTicked, disabled)}
    name={isTicked ? 'checkbox-marked' : 'checkbox-blank-outline'}
    size={24}
    style={styles.box}
  />
)

const styles = StyleSheet.create({box: {padding: 6}})
