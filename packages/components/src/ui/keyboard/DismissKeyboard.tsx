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

/** In browsers, a press on a field inside bubbles up to here. Native elements have no `matches`. */
const isBrowserField = (target: unknown) =>
  Platform.OS === 'web' && target instanceof HTMLElement && target.matches('input, textarea')

/** Closes the keyboard when the user taps empty space. */
export function DismissKeyboard({children, style}: DismissKeyboardProps) {
  return (
    // Not focusable and not an element for screen readers.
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
