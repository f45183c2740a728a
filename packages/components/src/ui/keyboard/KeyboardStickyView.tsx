import {type KeyboardAvoidingViewProps, Platform, StyleSheet, View} from 'react-native'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {StyleConstants} from '@/ui/look/styleConstants'
import {KeyboardAvoidingView} from './keyboardViews'

/** Holds a screen's bottom button above the keyboard. */
export function KeyboardStickyView({children, style, ...viewProps}: KeyboardAvoidingViewProps) {
  const bar = useBottomBar()
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={Platform.OS === 'ios' ? 80 : 0}
      {...viewProps}
      style={[styles.footer, style]}
    >
      <View ref={bar}>{children}</View>
    </KeyboardAvoidingView>
  )
}

const styles = StyleSheet.create({footer: {padding: StyleConstants.SPACING}})
