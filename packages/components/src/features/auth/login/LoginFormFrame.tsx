import type {ReactNode} from 'react'
import {Platform, ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {KeyboardAvoidingView} from '../../../ui/layout/keyboardViews'
import {StyleConstants} from '../../../ui/look/styleConstants'

type LoginFormFrameProps = {
  alignCenter: boolean
  children: ReactNode
  /** Stays at the top left while the form scrolls. */
  floatingBackButton: ReactNode
  /** Whether the form begins at the top, under its host's header. */
  isUnderHeader: boolean
}

/** Keeps the form in the middle, and above the keyboard. */
export function LoginFormFrame({
  alignCenter,
  children,
  floatingBackButton,
  isUnderHeader,
}: LoginFormFrameProps) {
  const insets = useSafeAreaInsets()
  return (
    <KeyboardAvoidingView
      behavior={Platform.OS === 'android' ? 'height' : 'padding'}
      style={styles.fill}
    >
      <ScrollView
        contentContainerStyle={[styles.page, !isUnderHeader && styles.centredPage]}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.fill}
      >
        <View style={[styles.content, alignCenter && styles.centredContent]}>{children}</View>
      </ScrollView>
      {floatingBackButton && (
        <View style={[styles.floatingBack, {top: insets.top + StyleConstants.SPACING}]}>
          {floatingBackButton}
        </View>
      )}
    </KeyboardAvoidingView>
  )
}

const styles = StyleSheet.create({
  centredContent: {alignSelf: 'center'},
  centredPage: {justifyContent: 'center'},
  content: {gap: StyleConstants.SPACING * 1.5, maxWidth: 500, width: '100%'},
  fill: {flex: 1},
  floatingBack: {left: StyleConstants.SPACING, position: 'absolute'},
  page: {flexGrow: 1, padding: StyleConstants.SPACING},
})
