import type {ReactNode} from 'react'
import {
  Keyboard,
  Platform,
  Pressable,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native'

type DismissKeyboardProps = {children?: ReactNode; style?: StyleProp<ViewStyle>}

/** In a browser the press on a field inside arrives here too. Phones' elements can't be matched. */
const isBrowserField = (target: unknown) =>
  Platform.OS === 'web' && target instanceof HTMLElement && target.matches('input, textarea')

/** Lets a tap on empty space close the keyboard. */
export function DismissKeyboard({children, style}: DismissKeyboardProps) {
  return (
    // It is no control: neither a keyboard nor a screen reader should stop at it.
    <Pressable
      accessible={false}
      onPress={({target}) => {
        if (!isBrowserField(target)) Keyboard.dismiss()
      }}
      style={[styles.region, style]}
      tabIndex={-1}
    >
      {children}
    </Pressable>
  )
}

const styles = StyleSheet.create({region: {cursor: 'auto', flex: 1}})
