import {StyleSheet, View} from 'react-native'
import {Checkbox} from 'react-native-paper'

type TickBoxProps = {disabled?: boolean; isTicked: boolean}

/** The drawn box alone; the row around it is what people press and hear. */
export function TickBox({disabled, isTicked}: TickBoxProps) {
  return (
    <View aria-hidden style={styles.box}>
      <Checkbox.Android disabled={disabled} status={isTicked ? 'checked' : 'unchecked'} />
    </View>
  )
}

const styles = StyleSheet.create({box: {pointerEvents: 'none'}})
