import {type KeyboardAvoidingViewProps, Platform, StyleSheet} from 'react-native'
import {StyleConstants} from '../look/styleConstants'
import {KeyboardAvoidingView} from './keyboardViews'

/** Holds a screen's bottom button above the keyboard. */
export function KeyboardStickyView({style, ...viewProps}: KeyboardAvoidingViewProps) {
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={Platform.OS === 'ios' ? 80 : 0}
      {...viewProps}
      style={[styles.footer, style]}
    />
  )
}

const styles = StyleSheet.create({footer: {padding: StyleConstants.SPACING}})
