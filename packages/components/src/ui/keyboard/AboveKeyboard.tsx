import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {KeyboardAvoidingView} from './keyboardViews'

/** Fills a screen down to the system's bar, and down to the keyboard while that is open. */
export function AboveKeyboard({children}: {children: ReactNode}) {
  const {bottom} = useSafeAreaInsets()
  return (
    // The room for the bar stays inside, where the keyboard's doesn't take its place.
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={-bottom} style={styles.area}>
      <View style={[styles.area, {paddingBottom: bottom}]}>{children}</View>
    </KeyboardAvoidingView>
  )
}

const styles = StyleSheet.create({area: {flex: 1}})
