import {StyleSheet, View} from 'react-native'
import {Checkbox} from 'react-native-paper'
import {MaterialTheme} from '../look/MaterialTheme'

type TickBoxProps = {disabled?: boolean; isTicked: boolean}

/** The drawn box alone; the row around it is what people press and hear. */
export function TickBox({disabled, isTicked}: TickBoxProps) {
  return (
    <View aria-hidden style={styles.box}>
      <MaterialTheme>
        <Checkbox.Android disabled={disabled} status={isTicked ? 'checked' : 'unchecked'} />
      </MaterialTheme>
    </View>
  )
}

const styles = StyleSheet.create({box: {pointerEvents: 'none'}})
