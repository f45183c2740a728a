import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {KeyboardAvoidingView} from './keyboardViews'

/** Fills the screen down to the keyboard, or to the bottom safe area while it is closed. */
export function AboveKeyboard({children}: {children: ReactNode}) {
  const {bottom} = useSafeAreaInsets()
  return (
    // `keyboardVerticalOffset` removes the safe area from the keyboard's padding, since the inner view
    // already adds it.
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={-bottom} style={styles.area}>
      <View style={[styles.area, {paddingBottom: bottom}]}>{children}</View>
    </KeyboardAvoidingView>
  )
}

const styles = StyleSheet.create({area: {flex: 1}})
